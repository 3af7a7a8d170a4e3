import { trimTrailingZeros } from '~/util/swaps';

export const KEYPAD_EMPTY = '0';
export const MIN_KEYPAD_DECIMALS = 2;
export const MAX_KEYPAD_DECIMALS = 15;
export const SIG_FIGS_FRACTIONAL_OFFSET = 5;
export const PERCENT_KEYPAD_DECIMALS = 2;
/** A price cannot fall by more than 100 percent. */
export const MAX_DOWN_PERCENT_THRESHOLD = 100;

/** Enough decimals for about six significant digits of the price. */
export function getKeypadDecimalPlaces(price: number): number {
  if (!Number.isFinite(price) || price <= 0) return MIN_KEYPAD_DECIMALS;
  const exponent = Math.floor(Math.log10(price));
  const decimals =
    exponent >= 0
      ? Math.max(MIN_KEYPAD_DECIMALS, SIG_FIGS_FRACTIONAL_OFFSET - exponent)
      : SIG_FIGS_FRACTIONAL_OFFSET - exponent;
  return Math.min(decimals, MAX_KEYPAD_DECIMALS);
}

export const toKeypadString = (price: number): string => toText(price, getKeypadDecimalPlaces(price));
export const toPercentKeypadString = (percent: number): string => toText(percent, PERCENT_KEYPAD_DECIMALS);

function toText(value: number, decimals: number): string {
  if (!Number.isFinite(value) || value <= 0) return KEYPAD_EMPTY;
  return trimTrailingZeros(value.toFixed(decimals)) || KEYPAD_EMPTY;
}
