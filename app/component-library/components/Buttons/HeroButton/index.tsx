import { Button, type ButtonProps, ButtonSize } from '@nembra/design-system';

/** The full-width main button of a screen with a single decision. */
export function HeroButton({ size = ButtonSize.Lg, ...props }: Omit<ButtonProps, 'variant' | 'isFullWidth'>) {
  return <Button {...props} size={size} isFullWidth />;
}
