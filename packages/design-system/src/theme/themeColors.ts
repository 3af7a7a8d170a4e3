/*
 * Flattens the nested light and dark palettes once, when the module loads, into maps from a dashed
 * key to a colour string. The lookups hand out these same objects, so callers can compare them by
 * identity.
 */
import { darkPalette, lightPalette } from '../tokens/palette';

export const Theme = { Light: 'light', Dark: 'dark' } as const;
export type Theme = (typeof Theme)[keyof typeof Theme];

export type ThemeColors = Readonly<Record<string, string>>;

/** The palettes with flat keys: `background.alternativeHover` is "background-alternative-hover". */
export const themeColors: Record<Theme, ThemeColors> = {
  light: flattenPalette(lightPalette),
  dark: flattenPalette(darkPalette),
};

export const pureBlackThemeColors = themeColors.dark;

export function getThemeColors(theme: Theme, _isPureBlack?: boolean): ThemeColors {
  return themeColors[theme];
}

export function flattenPalette(palette: object, parent = ''): Record<string, string> {
  const flat: Record<string, string> = {};
  for (const [name, value] of Object.entries(palette)) {
    const key = parent ? `${parent}-${kebab(name)}` : kebab(name);
    // Numbers and null match neither branch, so they leave no key.
    if (typeof value === 'string') flat[key] = value;
    else if (typeof value === 'object' && value !== null) Object.assign(flat, flattenPalette(value, key));
  }
  return flat;
}

/**
 * Two passes: `aURLBar` becomes `a-URLBar`, then `a-URL-Bar`, before it is lowercased.
 */
function kebab(name: string): string {
  return name
    .replace(/([a-z0-9])([A-Z])/g, '$1-$2')
    .replace(/([A-Z])([A-Z][a-z])/g, '$1-$2')
    .toLowerCase();
}
