export { ButtonIcon as default } from './ButtonIcon';
export * from './types';
