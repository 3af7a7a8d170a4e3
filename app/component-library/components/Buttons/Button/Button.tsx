/*
 * Picks the component for a button by its `variant` and passes the other props on unchanged, so
 * what a variant looks like is decided in that component.
 */
import { memo } from 'react';
import { ButtonLink } from './ButtonLink';
import { ButtonPrimary } from './ButtonPrimary';
import { ButtonSecondary } from './ButtonSecondary';
import { type ButtonProps, ButtonVariants } from './types';

const BUTTON_BY_VARIANT = {
  [ButtonVariants.Primary]: ButtonPrimary,
  [ButtonVariants.Secondary]: ButtonSecondary,
  [ButtonVariants.Link]: ButtonLink,
};

export const Button = memo(function Button({ variant, ...props }: ButtonProps) {
  const Variant = BUTTON_BY_VARIANT[variant];
  return <Variant {...props} />;
});
