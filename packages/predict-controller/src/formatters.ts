/*
 * Formats prices, chances, position sizes and profits as text in the current locale, which is read
 * on each call. Input that may be a string is parsed by `toNumber`, and unusable input gives a
 * fixed text, an empty string or undefined instead of an exception. Several functions round before
 * they choose the number of decimals, so 2.999 is shown as a whole 3.
 */
import {
  CURRENCY_SYMBOLS,
  formatPercent,
  formatSubscriptNotation,
  getFigureLocale,
  getIntlNumberFormatter,
} from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { PredictSeries } from './types/market';

type Decimals = { minimumDecimals?: number; maximumDecimals?: number };

export const Recurrence = {
  NONE: 'none',
  DAILY: 'daily',
  WEEKLY: 'weekly',
  MONTHLY: 'monthly',
  QUARTERLY: 'quarterly',
  YEARLY: 'yearly',
} as const;
export type Recurrence = (typeof Recurrence)[keyof typeof Recurrence];

/**
 * Keys are in lower case because getRecurrence lowers the name before looking it up.
 */
const RECURRENCES: Readonly<Record<string, Recurrence>> = {
  daily: Recurrence.DAILY,
  weekly: Recurrence.WEEKLY,
  monthly: Recurrence.MONTHLY,
  quarterly: Recurrence.QUARTERLY,
  yearly: Recurrence.YEARLY,
  annually: Recurrence.YEARLY,
};

/** A chance on a prediction market, without a sign: "42%". If truncated, chances near the ends are ">99%" and "<1%". */
export function formatPercentage(value: number | string, { truncate = false } = {}): string {
  // NaN becomes 0, so "abc" is shown as "0%".
  const number = toNumber(value) || 0;
  const write = (percent: number) => formatPercent(percent, { useGrouping: false });
  if (!truncate) return write(number);
  // 99 itself already counts as near the end, while 98.6 passes this check and is rounded to
  // "99%".
  if (number >= 99) return `>${write(99)}`;
  return number > 0 && number < 1 ? `<${write(1)}` : write(Math.round(number));
}

/** Dollars, without cents for whole amounts. */
export function formatPrice(value: number | string, { minimumDecimals, maximumDecimals = 2 }: Decimals = {}): string {
  const number = toNumber(value);
  // Calls itself once with 0 to get "$0.00" in the current locale, ignoring the caller's decimals.
  if (Number.isNaN(number)) return formatPrice(0, { minimumDecimals: 2 });
  const scale = 10 ** maximumDecimals;
  // `|| 0` turns negative zero into zero: -0.001 rounds to -0, which Intl would write with a
  // minus.
  const rounded = Math.round(number * scale) / scale || 0;
  // Decided on the rounded amount: 2.999 becomes 3 and gets no cents, while 1234.5 becomes
  // "$1,234.50".
  const wanted = minimumDecimals ?? (Number.isInteger(rounded) ? 0 : 2);
  return getIntlNumberFormatter(getFigureLocale(), {
    style: 'currency',
    currency: 'USD',
    currencyDisplay: 'narrowSymbol',
    // The formatter throws when the minimum is above the maximum.
    minimumFractionDigits: Math.min(wanted, maximumDecimals),
    maximumFractionDigits: maximumDecimals,
  }).format(rounded);
}

/** Writes very small prices with a count of their zeros. */
export function formatPriceWithSubscriptNotation(
  value: number | string,
  currency = 'USD',
  options: { maximumFractionDigits?: number } = {},
): string {
  const number = toNumber(value);
  if (Number.isNaN(number)) return '$0.00';
  if (number === 0) return '—';
  const maximumFractionDigits = options.maximumFractionDigits ?? (number >= 1 ? 2 : 4);
  // Capped because Intl throws when the minimum is above the maximum, as it would be for a caller
  // that asks for 0 or 1 digits.
  const minimumFractionDigits = Math.min(2, maximumFractionDigits);
  const digits =
    formatSubscriptNotation(number, options) ??
    getIntlNumberFormatter(getFigureLocale(), { minimumFractionDigits, maximumFractionDigits }).format(number);
  // A currency without a known symbol is written as a code after the number: 1.5 in "xyz" gives
  // "1.50 XYZ".
  const symbol = CURRENCY_SYMBOLS[currency.toLowerCase()];
  return symbol ? `${symbol}${digits}` : `${digits} ${currency.toUpperCase()}`;
}

/** The amount after its fees, never below zero. */
export function calculateNetAmount({
  totalFiat,
  bridgeFeeFiat,
  networkFeeFiat,
}: {
  totalFiat?: string;
  bridgeFeeFiat?: string;
  networkFeeFiat?: string;
}): string {
  // A missing or empty fee counts as zero; one that is no number makes the whole result '0' below.
  const fees = [bridgeFeeFiat || '0', networkFeeFiat || '0'];
  if (!totalFiat || [totalFiat, ...fees].some((amount) => !Number.isFinite(Number(amount)))) return '0';
  // BigNumber subtracts in decimal, without the rounding errors of binary numbers: 10 less 2.5 and
  // 1 is exactly 6.5.
  const net = fees.reduce((left, fee) => left.minus(fee), new BigNumber(totalFiat));
  // toFixed without an argument keeps the decimals and avoids exponent notation.
  return net.isGreaterThan(0) ? net.toFixed() : '0';
}

/**
 * Reads just the first series. "Annually" gives 'yearly', and an unlisted name such as "5m" gives
 * 'none'.
 */
export function getRecurrence(series: readonly PredictSeries[] | undefined): Recurrence {
  const name = series?.[0]?.recurrence?.toLowerCase() ?? '';
  // hasOwn prevents a name such as "constructor" from matching a member inherited from Object.
  return Object.hasOwn(RECURRENCES, name) ? RECURRENCES[name]! : Recurrence.NONE;
}

/** The number of shares in a prediction position. */
export function formatPositionSize(
  value: number | string,
  { minimumDecimals = 2, maximumDecimals = 4 }: Decimals = {},
): string {
  const number = toNumber(value);
  if (Number.isNaN(number)) return '0';
  // Sizes below one share get the larger number of decimals, so that 0.5 is shown as "0.5000".
  const decimals = Math.abs(number) < 1 ? maximumDecimals : minimumDecimals;
  const rounded = Number(number.toFixed(decimals)) || 0;
  return writePlain(rounded, Number.isInteger(rounded) ? 0 : decimals);
}

/** Dollars and cents; with `showSign`, a profit or a loss. */
export function formatCurrencyValue(value: number | null | undefined, { showSign = false } = {}): string | undefined {
  if (value === null || value === undefined || !Number.isFinite(value)) return undefined;
  // The sign is removed here and put in front below, giving "-$5.00".
  const text = formatPrice(Math.abs(value), { minimumDecimals: 2, maximumDecimals: 2 });
  // Less than half a cent is shown as zero, which has no sign.
  if (!showSign || Math.abs(value) < 0.005) return text;
  return `${value > 0 ? '+' : '-'}${text}`;
}

/** The unrealised profit of open positions, in dollars and in percent: "+$5.00" and "+12.5%". */
export function formatPredictUnrealizedPnLStringParts({
  cashUpnl,
  percentUpnl,
}: {
  cashUpnl: number;
  percentUpnl: number;
}): { amount: string; percent: string } {
  // A loss already has its minus here, so just the plus is added below, and only if the percentage
  // is above zero after rounding: 0.004 gets none.
  const percent = formatPercentage(percentUpnl);
  return {
    amount: formatCurrencyValue(cashUpnl, { showSign: true }) ?? formatPrice(0, { minimumDecimals: 2 }),
    percent: Number(percentUpnl.toFixed(2)) > 0 ? `+${percent}` : percent,
  };
}

/** "41.5¢" for 0.415. Empty for an unknown price. */
export function formatCents(price: number): string {
  if (!Number.isFinite(price)) return '';
  // Rounds to a tenth of a cent and drops a zero decimal: 0.415 gives 41.5, and 0.5 gives 50
  // without a decimal.
  const cents = Number((price * 100).toFixed(1));
  return `${writePlain(cents, Number.isInteger(cents) ? 0 : 1)}¢`;
}

/**
 * Equal minimum and maximum fix the number of decimals, so callers round first and pass 0 for
 * whole numbers.
 */
const writePlain = (value: number, decimals: number) =>
  getIntlNumberFormatter(getFigureLocale(), {
    useGrouping: false,
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
  }).format(value);

/**
 * parseFloat reads a leading number and ignores what follows, so "12abc" is 12. Text without one
 * gives NaN, which callers must handle.
 */
const toNumber = (value: number | string) => (typeof value === 'number' ? value : Number.parseFloat(value));
