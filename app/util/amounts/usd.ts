import { BigNumber } from 'bignumber.js';
import { strings } from '~/locales/i18n';
import { formatFiat } from './formatFiat';

const NO_FIGURE = '—';

const SCALES = [
  { size: 1e12, abbreviation: 'token.trillion_abbreviation' },
  { size: 1e9, abbreviation: 'token.billion_abbreviation' },
  { size: 1e6, abbreviation: 'token.million_abbreviation' },
  { size: 1e3, abbreviation: 'token.thousand_abbreviation' },
] as const;

/** Dollars and cents: "$1,234.50". */
export const formatUsd = (dollars: BigNumber.Value): string => formatFiat(new BigNumber(dollars), 'usd', 2);

/** A gain or a loss: "+$1,234.50", "-$0.20", "$0.00". A value that is not a number becomes a dash. */
export function formatSignedUsd(value: number | string | null | undefined): string {
  const dollars = readDollars(value);
  if (!dollars) return NO_FIGURE;
  const sign = dollars.isZero() ? '' : dollars.isNegative() ? '-' : '+';
  return sign + formatFiat(dollars.abs(), 'usd', 2);
}

/**
 * An abbreviated sum: "$950", "$25K", "$2.64M". A value that is not a number becomes a dash. With `decimals`, trailing
 * zeros are kept.
 */
export function formatCompactUsd(value: number | null | undefined, decimals?: number): string {
  const dollars = readDollars(value);
  if (!dollars) return NO_FIGURE;
  const sign = dollars.isLessThan(0) ? '-' : '';
  const scaledBy = (size: number) =>
    dollars
      .abs()
      .div(size)
      .decimalPlaces(decimals ?? 2, BigNumber.ROUND_HALF_UP);
  // 999,996 rounds to 1000K, so it is written as 1M.
  const scale = SCALES.find(({ size }) => scaledBy(size / 1000).isGreaterThanOrEqualTo(1000));
  if (!scale) return sign + formatFiat(dollars.abs(), 'usd', decimals ?? (dollars.isInteger() ? 0 : 2));

  // Older phones lack `Intl`'s compact notation. The abbreviation is inserted after the last digit, since some
  // languages write the currency's sign at the end.
  const scaled = scaledBy(scale.size);
  const text = formatFiat(scaled, 'usd', decimals ?? scaled.decimalPlaces() ?? 0);
  return sign + text.replace(/\p{Nd}(?=\P{Nd}*$)/u, (digit) => digit + strings(scale.abbreviation));
}

function readDollars(value: number | string | null | undefined): BigNumber | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? new BigNumber(number) : undefined;
}
