import { memo } from 'react';
import type { ThemeColors } from '../../theme/themeColors';
import { useThemeColors } from '../../theme/useThemeColors';
import { ButtonBase } from './ButtonBase';
import { type ButtonColors, type ButtonProps, ButtonVariant } from './types';

export const Button = memo(function Button({ variant = ButtonVariant.Primary, isDanger, ...props }: ButtonProps) {
  const colors = useThemeColors();
  return <ButtonBase {...props} colors={colorsOf({ colors, variant, isDanger, isOff: props.isDisabled })} />;
});

function colorsOf({
  colors,
  variant,
  isDanger,
  isOff,
}: {
  colors: ThemeColors;
  variant: ButtonVariant;
  isDanger?: boolean;
  isOff?: boolean;
}): ButtonColors {
  const paint = (fill: string, fillPressed: string, label: string): ButtonColors => ({
    fill: colors[fill] ?? fill,
    fillPressed: colors[fillPressed] ?? fillPressed,
    label: colors[label] ?? label,
  });
  const isBare = variant === ButtonVariant.Tertiary;
  if (isOff) {
    // A main button keeps a fill of its own, so that it does not look like the other button beside it.
    if (variant === ButtonVariant.Primary) return paint('text-muted', 'text-muted', 'background-default');
    return paint(isBare ? 'transparent' : 'background-muted', 'background-muted', 'text-muted');
  }
  if (isBare) return paint('transparent', 'background-pressed', isDanger ? 'error-default' : 'text-default');
  if (variant === ButtonVariant.Secondary) {
    return isDanger
      ? paint('error-muted', 'error-muted', 'error-default')
      : paint('background-muted', 'background-muted-pressed', 'text-default');
  }
  return isDanger
    ? paint('error-default', 'error-default-pressed', 'error-inverse')
    : paint('icon-default', 'icon-default-pressed', 'primary-inverse');
}
