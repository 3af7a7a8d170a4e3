export { ButtonIcon } from './ButtonIcon';
export { type ButtonIconProps, ButtonIconSizes } from './types';
