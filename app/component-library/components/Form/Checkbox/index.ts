export { Checkbox, type CheckboxProps } from './Checkbox';
export {
  CHECKBOX_ICON_TESTID,
  CheckboxMark,
  type CheckboxMarkProps,
  DEFAULT_CHECKBOX_ISCHECKED_ICONNAME,
  DEFAULT_CHECKBOX_ISINDETERMINATE_ICONNAME,
} from './CheckboxMark';
