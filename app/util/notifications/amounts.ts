import { getIntlNumberFormatter } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';

export type AmountOptions = {
  decimalPlaces?: number;
  /** Appends dots if digits are cut. */
  shouldEllipse?: boolean;
};

const SCALES = [
  { size: 1e12, sign: 'T' },
  { size: 1e9, sign: 'B' },
  { size: 1e6, sign: 'M' },
  { size: 1e3, sign: 'K' },
];

/**
 * Writes an amount in a notification, always in English format: "1.23K", "0.1234...". Other screens use
 * `~/util/amounts`.
 */
export function formatAmount(
  number: BigNumber.Value,
  { decimalPlaces = 4, shouldEllipse = false }: AmountOptions = {},
): string {
  const value = new BigNumber(number);
  if (!value.isFinite()) return '';
  // Phones lack `Intl`'s compact notation. A value that rounds to 1000K is written as 1M.
  const scaledBy = (size: number) => value.div(size).decimalPlaces(2, BigNumber.ROUND_HALF_UP);
  const scale =
    value.isGreaterThanOrEqualTo(1000) && SCALES.find(({ size }) => scaledBy(size).isGreaterThanOrEqualTo(1));
  if (scale) return `${scaledBy(scale.size).toFixed()}${scale.sign}`;
  const digits = value.decimalPlaces() ?? 0;
  if (digits === 0) return value.toFixed();
  const isCut = shouldEllipse && digits >= decimalPlaces;
  const { format } = getIntlNumberFormatter('en-US', {
    maximumFractionDigits: decimalPlaces,
    minimumFractionDigits: isCut ? decimalPlaces : 0,
  });
  const rounded = value.decimalPlaces(decimalPlaces, BigNumber.ROUND_HALF_UP);
  return format(rounded.toFixed()) + (isCut ? '...' : '');
}

/** An amount given in smallest units. */
export function getAmount(amount: string, decimals: string | number, options?: AmountOptions): string {
  return formatAmount(toWhole(amount, decimals), options);
}

/** The value of an amount in smallest units; `usdPrice` is the price of one whole unit. Empty without a price. */
export function getUsdAmount(amount: string, decimals: string | number, usdPrice: string | undefined): string {
  return usdPrice ? formatAmount(toWhole(amount, decimals).times(usdPrice), { decimalPlaces: 2 }) : '';
}

const toWhole = (amount: string, decimals: string | number) => new BigNumber(amount).shiftedBy(-Number(decimals));
