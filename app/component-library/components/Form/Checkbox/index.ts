export { Checkbox as default, type CheckboxProps } from './Checkbox';
export * from './CheckboxMark';
