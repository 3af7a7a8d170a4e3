/*
 * Turns a price change into signed text with a colour, and a category key into an icon name, with
 * a fallback for unknown input in both.
 */
import type { IconName, TextColor } from '@nembra/design-system';
import { formatPercent } from '@nembra/primitives';

/** The text and colour of a price change. The text is empty if the change is not known. */
export function formatPercentChange(value: number | string | null | undefined): {
  changeLabel?: string;
  changeTextColor: TextColor;
} {
  // Number('') is 0, so without this test a missing change would appear as a real 0.00%.
  const change = value === '' || value === null || value === undefined ? Number.NaN : Number(value);
  if (Number.isNaN(change)) return { changeTextColor: 'text-alternative' };
  if (change === 0)
    return { changeLabel: formatPercent(0, { minimumFractionDigits: 2 }), changeTextColor: 'text-alternative' };
  // The sign comes from the value before rounding: -0.001 gives "-0.00%" in the error colour.
  return {
    changeLabel: (change > 0 ? '+' : '-') + formatPercent(Math.abs(change), { minimumFractionDigits: 2 }),
    changeTextColor: change > 0 ? 'success-default' : 'error-default',
  };
}

const BADGE_CATEGORY_ICON_MAP: Readonly<Record<string, IconName>> = {
  crypto: 'Ethereum',
  stock: 'Diagram',
  forex: 'Exchange',
  commodity: 'Tint',
  index: 'Chart',
  etf: 'Category',
  'pre-ipo': 'Rocket',
  new: 'Fire',
  gainers: 'TrendUp',
  losers: 'TrendDown',
};

/**
 * The own-key check keeps inherited names such as "toString" from being taken for categories.
 */
export const getCategoryIconName = (key: string): IconName =>
  Object.hasOwn(BADGE_CATEGORY_ICON_MAP, key) ? (BADGE_CATEGORY_ICON_MAP[key] as IconName) : 'Coin';
