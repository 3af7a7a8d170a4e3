import { useTheme } from './theme';
import { type ThemeColors, themeColors } from './themeColors';

/** The colours of the theme in force, by their flat keys. */
export function useThemeColors(): ThemeColors {
  return themeColors[useTheme().themeAppearance];
}
