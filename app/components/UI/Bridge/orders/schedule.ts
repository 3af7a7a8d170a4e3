import { RecurringScheduleErrorCode } from '~/util/swaps';

export const RECURRING_UNITS = ['hour', 'day', 'week', 'month'] as const;
export type RecurringUnit = (typeof RECURRING_UNITS)[number];

export type RecurringSchedule = { every: string; unit: RecurringUnit; repeat: string };

export const DEFAULT_SCHEDULE: RecurringSchedule = { every: '1', unit: 'week', repeat: '4' };

const HOURS: Record<RecurringUnit, number> = { hour: 1, day: 24, week: 168, month: 730 };
/** For larger numbers, the next larger unit is clearer. */
const MOST_PER_UNIT: Record<RecurringUnit, number> = { hour: 23, day: 30, week: 51, month: 12 };
const MOST_HOURS = 5 * 365 * 24;

const readCount = (text: string): number | undefined => (/^[1-9]\d{0,5}$/.test(text) ? Number(text) : undefined);

/** The error in a recurring order's schedule; undefined if it is valid. */
export function validateRecurringSchedule({
  every,
  unit,
  repeat,
}: RecurringSchedule): RecurringScheduleErrorCode | undefined {
  const interval = readCount(every);
  const times = readCount(repeat);
  if (!interval) return RecurringScheduleErrorCode.EveryInvalid;
  if (interval > MOST_PER_UNIT[unit]) return RecurringScheduleErrorCode.EveryExceedsUnitMax;
  if (!times) return RecurringScheduleErrorCode.RepeatInvalid;
  const isTooLong = interval * times * HOURS[unit] > MOST_HOURS;
  return isTooLong ? RecurringScheduleErrorCode.DurationExceedsMax : undefined;
}
