import { AppThemeKey, darkTheme, type IconName, lightTheme } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

export const SLICE_ORDER = ['money', 'tokens', 'perps', 'predict', 'defi'] as const;
export type SliceKey = (typeof SLICE_ORDER)[number];

/** One of the places where the user's money is. */
export type BalanceBreakdownSlice = {
  key: SliceKey;
  isVisible: boolean;
  /** In the user's currency; 0 unless it is ready. */
  valueFiat: number;
  /** ineligible: its feature is off for this user. */
  status: 'ineligible' | 'loading' | 'error' | 'ready';
};

export const SLICE_ICONS: Partial<Record<SliceKey, IconName>> = {
  money: 'Kusd',
  tokens: 'Ethereum',
  predict: 'Predictions',
};
export const SLICE_ICON_SYMBOLS: Partial<Record<SliceKey, string>> = { perps: '∞', defi: '%' };

export const LIGHT_ALLOCATION_COLORS = lightTheme.colors.slice;
export const DARK_ALLOCATION_COLORS = darkTheme.colors.slice;

export function getBalanceBreakdownSliceColors(themeKey: string): Record<SliceKey, string> {
  return themeKey === AppThemeKey.light ? LIGHT_ALLOCATION_COLORS : DARK_ALLOCATION_COLORS;
}

export function getSliceLabel(slice: SliceKey): string {
  return strings(`homepage.sections.${slice === 'predict' ? 'predictions' : slice}`);
}
