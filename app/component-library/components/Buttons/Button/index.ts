export { Button as default } from './Button';
export { ButtonBase } from './ButtonBase';
export { ButtonLink } from './ButtonLink';
export { BUTTONPRIMARY_TESTID, ButtonPrimary } from './ButtonPrimary';
export { ButtonSecondary } from './ButtonSecondary';
export * from './types';
