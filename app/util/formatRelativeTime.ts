/*
 * Turns a timestamp into a short text about its age, in the largest unit that fits at least once.
 */
import { strings } from '~/locales/i18n';
import { describeTime } from './describeTime';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;

/** The age of a timestamp, such as "2 hours ago"; after a week, its date. */
export function formatRelativeTime(time: number, { now = strings('relative_time.just_now') } = {}): string {
  // A time in the future gives a negative age, so it also reads as just now.
  const age = Date.now() - time;
  if (age < MINUTE_MS) return now;
  if (age >= 7 * DAY_MS) return describeTime(time);
  const [unit, length] =
    age < HOUR_MS
      ? (['minute', MINUTE_MS] as const)
      : age < DAY_MS
        ? (['hour', HOUR_MS] as const)
        : (['day', DAY_MS] as const);
  // Part units are dropped: 119 minutes is 1 hour, which takes the singular text.
  const count = Math.floor(age / length);
  return count === 1 ? strings(`relative_time.${unit}`) : strings(`relative_time.${unit}s`, { count });
}
