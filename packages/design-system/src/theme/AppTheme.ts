import { brandColor } from '../tokens/brandColor';
import { alarmTheme, darkTheme, lightTheme, type TokenTheme } from '../tokens/themes';

/** The user's theme setting. `os` follows the phone; `light` and `dark` also name the two appearances. */
export const AppThemeKey = { os: 'os', light: 'light', dark: 'dark' } as const;
export type AppThemeKey = (typeof AppThemeKey)[keyof typeof AppThemeKey];

export type Appearance = typeof AppThemeKey.light | typeof AppThemeKey.dark;

export type AppTheme = TokenTheme & {
  themeAppearance: Appearance;
  brandColors: typeof brandColor;
};

// One object for each appearance, so that memoised styles are rebuilt only when the appearance changes.
export const appThemes: Record<Appearance, AppTheme> = {
  light: { ...lightTheme, themeAppearance: AppThemeKey.light, brandColors: brandColor },
  dark: { ...darkTheme, themeAppearance: AppThemeKey.dark, brandColors: brandColor },
};

export const alarmAppTheme: AppTheme = {
  ...alarmTheme,
  themeAppearance: AppThemeKey.dark,
  brandColors: brandColor,
};

/** The default theme for components without a provider. */
export const mockTheme = appThemes.light;

export type PhoneScheme = 'light' | 'dark' | 'unspecified' | null | undefined;

export function resolveAppearance(setting: AppThemeKey | undefined, phoneScheme: PhoneScheme): Appearance {
  if (setting === AppThemeKey.light || setting === AppThemeKey.dark) return setting;
  return phoneScheme === 'dark' ? AppThemeKey.dark : AppThemeKey.light;
}

export function getAssetFromTheme<Asset>(
  setting: AppThemeKey | undefined,
  phoneScheme: PhoneScheme,
  light: Asset,
  dark: Asset,
): Asset {
  return resolveAppearance(setting, phoneScheme) === AppThemeKey.dark ? dark : light;
}
