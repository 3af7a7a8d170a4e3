/*
 * Translates the theme's icon sizes and colour names into the points and colour value that
 * `GlyphDrawing` needs. It draws nothing itself.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { useThemeColors } from '../../theme/useThemeColors';
import { GlyphDrawing } from './GlyphDrawing';
import { IconColor, type IconProps, IconSize } from './types';

export const pointsByIconSize: Record<IconSize, number> = {
  [IconSize.Xs]: 12,
  [IconSize.Sm]: 16,
  [IconSize.Md]: 20,
  [IconSize.Lg]: 24,
  [IconSize.Xl]: 32,
};

export const Icon = memo(function Icon({
  name,
  size = IconSize.Md,
  color = IconColor.IconDefault,
  twClassName,
  style,
  ...props
}: IconProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  // The colour is looked up in order: `style`, then the class, then the `color` prop's theme
  // colour. It is split off because `GlyphDrawing` takes it as a prop, not as a style.
  const { color: drawn = colors[color], ...rest } = StyleSheet.flatten([tw(twClassName), style]);
  return <GlyphDrawing name={name} size={pointsByIconSize[size]} color={drawn} style={rest} {...props} />;
});
