import { formatPercent as writePercent } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { formatAmount, formatFiat, formatSignedUsd } from '~/util/amounts';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { tradeTimestampToMs } from './positions';

export { formatSignedUsd };

/** Stands where there is no figure. */
export const EM_DASH = '—';

type PercentOptions = { showSign?: boolean; decimals?: number; fallback?: string };

/** Writes a percentage with its sign, and a dash for no figure: "+3.1%". `formatPercent` of `@nembra/primitives` writes plain ones. */
export function formatPercent(
  value: number | null | undefined,
  { showSign = true, decimals = 1, fallback = EM_DASH }: PercentOptions = {},
): string {
  if (typeof value !== 'number' || !Number.isFinite(value)) return fallback;
  const text = writePercent(Math.abs(value), { minimumFractionDigits: decimals, maximumFractionDigits: decimals });
  const isZero = !/[1-9]/.test(text);
  const sign = !isZero && value < 0 ? '-' : showSign && !isZero ? '+' : '';
  return sign + text;
}

export function formatSignedFullUsdNoDecimals(value: number | null | undefined): string {
  if (typeof value !== 'number' || !Number.isFinite(value)) return EM_DASH;
  const rounded = Math.round(Math.abs(value));
  const sign = rounded === 0 ? '' : value < 0 ? '-' : '+';
  return sign + formatFiat(new BigNumber(rounded), 'usd', 0);
}

/** Dollars without a sign, or a dash. */
export function formatUsdOrDash(value: number | null | undefined): string {
  if (typeof value !== 'number' || !Number.isFinite(value)) return EM_DASH;
  return formatFiat(new BigNumber(value), 'usd', 2);
}

export const formatTokenAmount = (value: number): string =>
  Number.isFinite(value) ? formatAmount(locale, new BigNumber(value)) : EM_DASH;

/** The day of a trade, where the phone is. */
export function formatTradeDayLabel(timestamp: number): string {
  const date = new Date(tradeTimestampToMs(timestamp));
  if (Number.isNaN(date.getTime())) return EM_DASH;
  const isThisYear = date.getFullYear() === new Date().getFullYear();
  return getIntlDateTimeFormatter(locale, {
    month: 'long',
    day: 'numeric',
    ...(!isThisYear && { year: 'numeric' }),
  }).format(date);
}

export function formatTradeTime(timestamp: number): string {
  const date = new Date(tradeTimestampToMs(timestamp));
  if (Number.isNaN(date.getTime())) return EM_DASH;
  return getIntlDateTimeFormatter(locale, { hour: 'numeric', minute: '2-digit' }).format(date);
}
