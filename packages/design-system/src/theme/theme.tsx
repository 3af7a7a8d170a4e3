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

/** Hands the user's choice of theme to the hooks below; its keeper is whoever mounts this. */
export function ThemeSettingProvider({ setting, children }: { setting: AppThemeKey | undefined; children: ReactNode }) {
  return <ThemeSettingContext value={setting}>{children}</ThemeSettingContext>;
}

/** Gives its subtree one theme, pictures included, whatever the user's choice. */
export function ThemeProvider({ theme, children }: { theme: Theme; children: ReactNode }) {
  return (
    <ThemeSettingContext value={theme}>
      <ThemeContext value={appThemes[theme]}>{children}</ThemeContext>
    </ThemeSettingContext>
  );
}

/** Turns everything in it red. For one case only: what is asked is known theft. */
export function AlarmProvider({ children }: { children: ReactNode }) {
  return <ThemeContext value={alarmAppTheme}>{children}</ThemeContext>;
}

/** The theme that the user's choice and, where it follows the phone, the phone's colour scheme ask for. */
export function useAppTheme(): AppTheme {
  const setting = useContext(ThemeSettingContext);
  return appThemes[resolveAppearance(setting, useColorSchemeCustom(PHONE_SCHEME_INTERVAL_MS))];
}

export function useAppThemeFromContext(): AppTheme | undefined {
  return useContext(ThemeContext);
}

/** The theme in force where the caller is drawn. */
export function useTheme(): AppTheme {
  return useContext(ThemeContext) ?? mockTheme;
}

/** Whichever of two pictures belongs to the current theme. */
export function useAssetFromTheme<Asset>(light: Asset, dark: Asset): Asset {
  const setting = useContext(ThemeSettingContext);
  const phoneScheme = useColorSchemeCustom();
  return useMemo(() => getAssetFromTheme(setting, phoneScheme, light, dark), [setting, phoneScheme, light, dark]);
}
