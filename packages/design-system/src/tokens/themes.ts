/*
 * Joins each palette with the shared typography and with shadows coloured from that same palette.
 * The themes are built once, at load, so `colors` keeps one identity for each theme, which the
 * cache of flat colours uses as its key.
 */
import { alarmPalette, darkPalette, lightPalette, type Palette } from './palette';
import { type Typography, typography } from './typography';

export type Shadow = {
  shadowColor: string;
  shadowOffset: { width: number; height: number };
  shadowOpacity: number;
  shadowRadius: number;
};

export type TokenTheme = {
  colors: Palette;
  typography: Typography;
  shadows: { size: Record<'xs' | 'sm' | 'md' | 'lg', Shadow> };
};

export const lightTheme: TokenTheme = { colors: lightPalette, typography, shadows: shadowsOf(lightPalette) };
export const darkTheme: TokenTheme = { colors: darkPalette, typography, shadows: shadowsOf(darkPalette) };
export const alarmTheme: TokenTheme = { colors: alarmPalette, typography, shadows: shadowsOf(alarmPalette) };

/** Pure black is only another name for the dark theme. */
export const pureBlackDarkTheme = darkTheme;
export const pureBlackDarkColorOverrides = {};

export const resolveDarkTheme = (_choice?: unknown): TokenTheme => darkTheme;

/**
 * Shallow copies: the outer objects are new, but groups such as `background` are those of the
 * palettes.
 */
export const colors = { light: { ...lightPalette }, dark: { ...darkPalette } };

/**
 * The four sizes differ only in blur radius, from 4 to 40; colour and offset stay the same.
 */
function shadowsOf(palette: Palette): TokenTheme['shadows'] {
  const shadow = (shadowRadius: number): Shadow => ({
    shadowColor: palette.shadow.default,
    shadowOffset: { width: 0, height: 2 },
    shadowOpacity: 1,
    shadowRadius,
  });
  return { size: { xs: shadow(4), sm: shadow(8), md: shadow(16), lg: shadow(40) } };
}
