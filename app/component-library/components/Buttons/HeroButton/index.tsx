import { Button, type ButtonProps, ButtonSize } from '@nembra/design-system';

/** The main button of a screen that ends in one decision, with room for more than a word. */
export function HeroButton({ size = ButtonSize.Lg, ...props }: Omit<ButtonProps, 'variant' | 'isFullWidth'>) {
  return <Button {...props} size={size} isFullWidth />;
}
