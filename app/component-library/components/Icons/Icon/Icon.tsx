/*
 * Draws a glyph by name: the colour 'Muted' becomes the role 'icon-muted' and then the theme's
 * colour, while a value found in neither lookup passes through unchanged.
 */
import { GlyphDrawing, useThemeColors } from '@nembra/design-system';
import { memo } from 'react';
import { COLOR_BY_ICONCOLOR, DEFAULT_ICON_COLOR, DEFAULT_ICON_SIZE } from './constants';
import type { IconColor, IconProps } from './types';

export const Icon = memo(function Icon({ size = DEFAULT_ICON_SIZE, color = DEFAULT_ICON_COLOR, ...props }: IconProps) {
  const role = COLOR_BY_ICONCOLOR[color as IconColor];
  return <GlyphDrawing {...props} size={Number(size)} color={useThemeColors()[role ?? color] ?? color} />;
});
