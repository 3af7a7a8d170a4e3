import { formatPercent as writePercent } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { formatAmount, formatFiat, formatSignedUsd } from '~/util/amounts';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { tradeTimestampToMs } from './positions';

export { formatSignedUsd };

/** Shown if there is no figure. */
export const EM_DASH = '—';

type PercentOptions = { showSign?: boolean; decimals?: number; fallback?: string };

/**
 * Formats a percentage with its sign ("+3.1%"), or a dash if there is none. `formatPercent` of `@nembra/primitives`
 * formats without a sign.
 */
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

/** Formats dollars without a sign, or a dash if there is no figure. */
export function formatUsdOrDash(value: number | null | undefined): string {
  if (typeof value !== 'number' || !Number.isFinite(value)) return EM_DASH;
  return formatFiat(new BigNumber(value), 'usd', 2);
}

export const formatTokenAmount = (value: number): string =>
  Number.isFinite(value) ? formatAmount(locale, new BigNumber(value)) : EM_DASH;

/** The day of a trade in the phone's time zone. */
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
