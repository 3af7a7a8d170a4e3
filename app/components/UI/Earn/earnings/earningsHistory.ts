import type { DailyReward } from '@nembra/earn-controller';
import { getIntlDateTimeFormatter } from '@nembra/primitives';
import { locale } from '~/locales/i18n';

export const DateRange = { DAILY: '7D', MONTHLY: 'M', YEARLY: 'Y' } as const;
export type DateRange = (typeof DateRange)[keyof typeof DateRange];

export const EARNINGS_HISTORY_TIME_PERIOD_DEFAULT = DateRange.MONTHLY;
/** How many days of history are read. */
export const EARNINGS_HISTORY_DAYS_LIMIT = 730;
/** Maximum number of bars for each range. */
export const EARNINGS_HISTORY_CHART_BAR_LIMIT = {
  [DateRange.DAILY]: 7,
  [DateRange.MONTHLY]: 12,
  [DateRange.YEARLY]: 2,
} as const;

export type EarningsPeriod = {
  key: string;
  label: string;
  /** In wei. */
  total: bigint;
};

const FORMS: Record<DateRange, Intl.DateTimeFormatOptions> = {
  [DateRange.DAILY]: { day: 'numeric', month: 'short' },
  [DateRange.MONTHLY]: { month: 'short', year: 'numeric' },
  [DateRange.YEARLY]: { year: 'numeric' },
};
const KEY_LENGTHS = { [DateRange.DAILY]: 10, [DateRange.MONTHLY]: 7, [DateRange.YEARLY]: 4 } as const;

/** Rewards by day, month or year, newest first. */
export function groupEarnings(rewards: readonly DailyReward[], range: DateRange): EarningsPeriod[] {
  const periods = new Map<string, EarningsPeriod>();
  for (const { timestamp, reward } of [...rewards].sort((one, other) => other.timestamp - one.timestamp)) {
    const key = new Date(timestamp).toISOString().slice(0, KEY_LENGTHS[range]);
    const label = getIntlDateTimeFormatter(locale, { ...FORMS[range], timeZone: 'UTC' }).format(timestamp);
    const period = periods.get(key) ?? { key, label, total: 0n };
    periods.set(key, { ...period, total: period.total + BigInt(reward) });
  }
  return [...periods.values()].slice(0, EARNINGS_HISTORY_CHART_BAR_LIMIT[range]);
}
