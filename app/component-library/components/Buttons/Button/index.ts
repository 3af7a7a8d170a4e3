export { Button } from './Button';
export { ButtonBase } from './ButtonBase';
export { ButtonLink } from './ButtonLink';
export { BUTTONPRIMARY_TESTID, ButtonPrimary } from './ButtonPrimary';
export { ButtonSecondary } from './ButtonSecondary';
export { type ButtonBaseProps, type ButtonProps, ButtonSize, ButtonVariants, ButtonWidthTypes } from './types';
