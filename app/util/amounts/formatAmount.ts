import { getDecimalMark } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { groupDigits } from './separators';

export const DEFAULT_PRECISION = 6;
const SMALLEST_SHOWN = new BigNumber(1).shiftedBy(-DEFAULT_PRECISION);
const SIGNIFICANT_DIGITS = 3;
const SUM_DECIMALS = 8;

/**
 * Writes an amount of a token, rounded to a few digits: "1,234.5", "0.00123", "< 0.000001". Use this for token amounts
 * in lists and overviews, and `formatAmountMaxPrecision` for amounts that the user is about to sign. `formatFiat`
 * writes money.
 */
export function formatAmount(locale: string, amount: BigNumber): string {
  if (amount.isZero()) return '0';
  const size = amount.abs();
  if (size.isLessThan(SMALLEST_SHOWN)) return `< ${formatAmountMaxPrecision(locale, SMALLEST_SHOWN)}`;
  return formatAmountMaxPrecision(locale, roundAmount(amount));
}

/** Rounds an amount as `formatAmount` does. */
export function roundAmount(amount: BigNumber): BigNumber {
  const size = amount.abs();
  if (size.isLessThan(1)) return amount.decimalPlaces(DEFAULT_PRECISION).precision(SIGNIFICANT_DIGITS);
  const wholeDigits = size.toFixed(0, BigNumber.ROUND_HALF_UP).length;
  return amount.decimalPlaces(Math.max(0, SIGNIFICANT_DIGITS - wholeDigits + 1));
}

/** Writes an amount of a token with all its digits. */
export function formatAmountMaxPrecision(locale: string, amount: BigNumber | string): string {
  const value = new BigNumber(amount);
  const [whole = '0', fraction] = value.abs().toFixed().split('.');
  const sign = value.isLessThan(0) ? '-' : '';
  return `${sign}${groupDigits(locale, whole)}${fraction ? getDecimalMark(locale) + fraction : ''}`;
}

/** Writes a sum of an amount and its fee, with enough digits for the fee to be visible. */
export const formatSum = (locale: string, sum: BigNumber): string =>
  formatAmountMaxPrecision(locale, sum.decimalPlaces(SUM_DECIMALS));
