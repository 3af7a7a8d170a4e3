import { createContext, type ReactNode, useContext, useMemo } from 'react';
import {
  type AppTheme,
  AppThemeKey,
  alarmAppTheme,
  appThemes,
  getAssetFromTheme,
  mockTheme,
  resolveAppearance,
} from './AppTheme';
import type { Theme } from './themeColors';
import { useColorSchemeCustom } from './useColorSchemeCustom';

export const ThemeContext = createContext<AppTheme | undefined>(undefined);
const ThemeSettingContext = createContext<AppThemeKey | undefined>(AppThemeKey.os);

const PHONE_SCHEME_INTERVAL_MS = 250;

/** Passes the user's theme setting to the hooks below; the caller stores it. */
export function ThemeSettingProvider({ setting, children }: { setting: AppThemeKey | undefined; children: ReactNode }) {
  return <ThemeSettingContext value={setting}>{children}</ThemeSettingContext>;
}

/** Sets one theme for its children, pictures included, regardless of the user's setting. */
export function ThemeProvider({ theme, children }: { theme: Theme; children: ReactNode }) {
  return (
    <ThemeSettingContext value={theme}>
      <ThemeContext value={appThemes[theme]}>{children}</ThemeContext>
    </ThemeSettingContext>
  );
}

/** Turns all its children red. It is only for the warning that a request is known theft. */
export function AlarmProvider({ children }: { children: ReactNode }) {
  return <ThemeContext value={alarmAppTheme}>{children}</ThemeContext>;
}

/** The theme for the user's setting and, if it follows the phone, the phone's colour scheme. */
export function useAppTheme(): AppTheme {
  const setting = useContext(ThemeSettingContext);
  return appThemes[resolveAppearance(setting, useColorSchemeCustom(PHONE_SCHEME_INTERVAL_MS))];
}

export function useAppThemeFromContext(): AppTheme | undefined {
  return useContext(ThemeContext);
}

export function useTheme(): AppTheme {
  return useContext(ThemeContext) ?? mockTheme;
}

/** Returns the picture for the current theme. */
export function useAssetFromTheme<Asset>(light: Asset, dark: Asset): Asset {
  const setting = useContext(ThemeSettingContext);
  const phoneScheme = useColorSchemeCustom();
  return useMemo(() => getAssetFromTheme(setting, phoneScheme, light, dark), [setting, phoneScheme, light, dark]);
}
