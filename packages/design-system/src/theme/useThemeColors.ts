import type { Palette } from '../tokens/palette';
import { useTheme } from './theme';
import { flattenPalette, type ThemeColors } from './themeColors';

const flatByPalette = new WeakMap<Palette, ThemeColors>();

/** The colours of the current theme, by their flat keys. */
export function useThemeColors(): ThemeColors {
  const { colors } = useTheme();
  let flat = flatByPalette.get(colors);
  if (!flat) {
    flat = flattenPalette(colors);
    flatByPalette.set(colors, flat);
  }
  return flat;
}
