import { Text as DrawnText, useThemeColors } from '@nembra/design-system';
import { memo, useMemo } from 'react';
import { COLOR_BY_TEXTCOLOR, DEFAULT_TEXT_COLOR, DEFAULT_TEXT_VARIANT, LOOK_BY_TEXTVARIANT } from './constants';
import type { TextColor, TextProps } from './types';

export const Text = memo(function Text({
  variant = DEFAULT_TEXT_VARIANT,
  color = DEFAULT_TEXT_COLOR,
  style,
  ...props
}: TextProps) {
  const role = COLOR_BY_TEXTCOLOR[color as TextColor];
  const drawn = useThemeColors()[role ?? color] ?? color;
  const look = useMemo(() => [{ color: drawn }, style], [drawn, style]);
  return <DrawnText {...LOOK_BY_TEXTVARIANT[variant]} {...props} style={look} />;
});
