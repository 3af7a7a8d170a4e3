/*
 * Maps period lengths in seconds to translation keys, and scales a per-second rate to a named
 * period. Lookups match exact lengths, so a value one second off a known period gets the fallback
 * key.
 */
import { type Hex, toHex } from '@nembra/primitives';
import { Period } from './constants';

const DURATION_KEYS = new Map<number, string>([
  [Period.hour, 'confirmFieldPeriodDurationHourly'],
  [Period.day, 'confirmFieldPeriodDurationDaily'],
  [Period.week, 'confirmFieldPeriodDurationWeekly'],
  [Period.fortnight, 'confirmFieldPeriodDurationBiWeekly'],
  [Period.month, 'confirmFieldPeriodDurationMonthly'],
  [Period.year, 'confirmFieldPeriodDurationYearly'],
]);

/**
 * There is no entry for an hour, so 3,600 seconds gives the custom frequency key.
 */
const FREQUENCY_KEYS = new Map<number, string>([
  [Period.day, 'vantroPermissionDailyFrequency'],
  [Period.week, 'vantroPermissionWeeklyFrequency'],
  [Period.fortnight, 'vantroPermissionFortnightlyFrequency'],
  [Period.month, 'vantroPermissionMonthlyFrequency'],
  [Period.year, 'vantroPermissionAnnualFrequency'],
]);

/** The translation key for a period's length. */
export function formatPermissionPeriodDuration(seconds: number): { key: string; args?: number[] } {
  if (seconds === 0) throw new Error('Cannot format period duration of 0 seconds');
  if (seconds < 0) throw new Error('Cannot format negative period duration');
  const key = DURATION_KEYS.get(seconds);
  return key ? { key } : { key: 'confirmFieldPeriodDurationSeconds', args: [seconds] };
}

export function getPeriodFrequencyValueTranslationKey(seconds: number): string {
  return FREQUENCY_KEYS.get(seconds) ?? 'vantroPermissionCustomFrequency';
}

const SECONDS_PER_PERIOD: Record<string, number> = {
  weekly: Period.week,
  fortnightly: Period.fortnight,
  monthly: Period.month,
  yearly: Period.year,
};

export function convertAmountPerSecondToAmountPerPeriod(amountPerSecond: Hex, period: string): Hex {
  // The own-property test stops names inherited from `Object.prototype`, such as `constructor`,
  // from passing as a period.
  const seconds = Object.hasOwn(SECONDS_PER_PERIOD, period) ? SECONDS_PER_PERIOD[period] : undefined;
  if (!seconds) throw new Error(`Invalid period: ${period}`);
  // Uses bigints because token amounts can exceed what a number holds exactly. For example, `0x2`
  // per second weekly is 2 * 604,800 = 1,209,600, or `0x127500`.
  return toHex(BigInt(amountPerSecond) * BigInt(seconds));
}
