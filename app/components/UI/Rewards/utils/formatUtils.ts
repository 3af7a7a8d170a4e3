import { formatPercent, getHexEvmChainId, type Hex, parseCaipAssetType } from '@nembra/primitives';
import { locale, strings } from '~/locales/i18n';
import { getTimeDifferenceFromNow } from '~/util/getTimeDifferenceFromNow';
import { getIntlDateTimeFormatter, getIntlNumberFormatter } from '~/util/intl';

export { formatCompactUsd, formatSignedUsd, formatUsd } from '~/util/amounts';
export { validateEmail } from '~/util/validateEmail';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;

/** Returns the remaining time as "2d 5m", or null once it has passed. */
export function formatTimeRemaining(endDate: Date): string | null {
  const { days, hours, minutes } = getTimeDifferenceFromNow(endDate.getTime());
  if (days <= 0 && hours <= 0 && minutes <= 0) return null;
  const parts = [days > 0 && `${days}d`, hours > 0 && `${hours}h`, minutes > 0 && `${minutes}m`];
  return parts.filter(Boolean).join(' ');
}

/**
 * Returns the remaining time in its two largest calendar units, such as "1y 2mo" or "3d 4h". Null once it has passed.
 */
export function formatDateRemaining(
  end: Date | string | number,
  now: Date | string | number = Date.now(),
): string | null {
  const from = new Date(now);
  const to = new Date(end).getTime();
  const rest = to - from.getTime();
  if (!(rest > 0)) return null;
  if (rest < HOUR_MS) return writeLeft('minutes', Math.max(1, Math.floor(rest / MINUTE_MS)));

  const months = countMonths(from, to);
  const left = to - addMonths(from, months);
  const units = [
    ['years', Math.floor(months / 12)],
    ['months', months % 12],
    ['days', Math.floor(left / DAY_MS)],
    ['hours', Math.floor((left % DAY_MS) / HOUR_MS)],
    ['minutes', Math.floor((left % HOUR_MS) / MINUTE_MS)],
  ] as const;
  const shown = units.filter(([, count]) => count > 0).slice(0, 2);
  return shown.length > 0 ? shown.map(([unit, count]) => writeLeft(unit, count)).join(' ') : null;
}

const writeLeft = (unit: 'years' | 'months' | 'days' | 'hours' | 'minutes', count: number) =>
  strings(`relative_time.left.${unit}`, { count });

function countMonths(from: Date, to: number): number {
  const end = new Date(to);
  const most = (end.getUTCFullYear() - from.getUTCFullYear()) * 12 + end.getUTCMonth() - from.getUTCMonth();
  return addMonths(from, most) <= to ? most : most - 1;
}

/** Returns the same day and time of a later month, or that month's last day. */
function addMonths(from: Date, count: number): number {
  const moved = new Date(from);
  moved.setUTCDate(1);
  moved.setUTCMonth(moved.getUTCMonth() + count);
  const lastDay = new Date(Date.UTC(moved.getUTCFullYear(), moved.getUTCMonth() + 1, 0)).getUTCDate();
  return moved.setUTCDate(Math.min(from.getUTCDate(), lastDay));
}

/**
 * Returns the host that a link leads to. A user name before the host is left out, because it could pose as a trusted
 * site.
 */
export function formatUrl(link: string | null | undefined): string {
  const text = (link ?? '').trim().replace(/^`/, '').replace(/`$/, '');
  let url: URL;
  try {
    url = new URL(text);
  } catch {
    return text.replace(/^https?:\/\//, '').split('?', 1)[0]!;
  }
  if (url.protocol !== 'http:' && url.protocol !== 'https:') return text;
  const [, authority = ''] = /^https?:\/\/([^/?#\\]*)/.exec(text) ?? [];
  const written = authority.slice(authority.lastIndexOf('@') + 1).replace(/:\d*$/, '');
  // An international name is shown in its own script, not in its encoded form.
  const isInternational = /[^\x20-\x7e]/.test(written) && !written.includes('%');
  return isInternational ? written : url.hostname;
}

type CompactValueOptions = {
  maximumFractionDigits?: number;
  billionSuffix?: string;
  millionSuffix?: string;
  thousandSuffix?: string;
};

/** Formats a number as "1.5M", "-2.34K" or "950". */
export function formatCompactValue(
  value: number,
  {
    maximumFractionDigits = 2,
    billionSuffix = 'B',
    millionSuffix = 'M',
    thousandSuffix = 'K',
  }: CompactValueOptions = {},
): string {
  const size = Math.abs(value);
  const scales = [
    [1e9, billionSuffix],
    [1e6, millionSuffix],
    [1e3, thousandSuffix],
  ] as const;
  const [unit, suffix] = scales.find(([scale]) => size >= scale) ?? [1, ''];
  return `${value < 0 ? '-' : ''}${Number((size / unit).toFixed(maximumFractionDigits))}${suffix}`;
}

/** Formats a change as "+18.40%". `value` is in percent. */
export function formatPercentChange(value: number): string {
  const sign = Number(value.toFixed(2)) === 0 ? '' : value < 0 ? '-' : '+';
  return sign + formatPercent(Math.abs(value), { minimumFractionDigits: 2 });
}

/** Formats points as "18,420". */
export const formatPoints = (points: number): string =>
  getIntlNumberFormatter(locale, { maximumFractionDigits: 0 }).format(points);

/** Formats the header of a day's entries. The day is in UTC, which the programme uses. */
export const formatRewardsDateLabel = (date: Date): string =>
  getIntlDateTimeFormatter(locale, { month: 'short', day: 'numeric', year: 'numeric', timeZone: 'UTC' }).format(date);

export type ParsedCaip19 = { namespace: string; chainId: string; assetReference: string };

/** Returns false if the text is no asset id. */
export function parseCaip19(assetId: string): ParsedCaip19 | false {
  try {
    const { chain, assetReference } = parseCaipAssetType(assetId);
    return { namespace: chain.namespace, chainId: chain.reference, assetReference };
  } catch {
    return false;
  }
}

/**
 * Returns the hex id of an EVM chain given as "eip155:1", or undefined for another chain, for which the one of
 * `~/util/networks` throws.
 */
export const caipChainIdToHex = (caipChainId: string): Hex | undefined => getHexEvmChainId(caipChainId);
