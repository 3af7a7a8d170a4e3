/*
 * Maps a slice key to its icon or symbol, its colour in the current theme and its translated
 * label. Each key is in exactly one of the two partial tables, which callers rely on when they
 * fall back from icon to symbol.
 */
import { AppThemeKey, darkTheme, type IconName, lightTheme } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import type { SliceKey } from './slices';

export const SLICE_ICONS: Partial<Record<SliceKey, IconName>> = {
  money: 'Kusd',
  tokens: 'Ethereum',
  predict: 'Predictions',
};
export const SLICE_ICON_SYMBOLS: Partial<Record<SliceKey, string>> = { perps: '∞', defi: '%' };

export const LIGHT_ALLOCATION_COLORS = lightTheme.colors.slice;
export const DARK_ALLOCATION_COLORS = darkTheme.colors.slice;

/**
 * Every theme key other than the light one gets the dark colours.
 */
export function getBalanceBreakdownSliceColors(themeKey: string): Record<SliceKey, string> {
  return themeKey === AppThemeKey.light ? LIGHT_ALLOCATION_COLORS : DARK_ALLOCATION_COLORS;
}

export function getSliceLabel(slice: SliceKey): string {
  return strings(`homepage.sections.${slice === 'predict' ? 'predictions' : slice}`);
}
