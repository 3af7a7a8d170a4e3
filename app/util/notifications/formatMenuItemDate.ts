/*
 * Turns a notification's timestamp into a label that gets coarser with age: a 24-hour clock time,
 * then month and day, then the year as well. Days are compared in the phone's local time zone.
 */
import { getIntlDateTimeFormatter } from '@nembra/primitives';
import { strings } from '~/locales/i18n';

/** Writes the time for today and yesterday, and the date for older notifications. */
export function formatMenuItemDate(date: Date | string | number | undefined, locale = 'en'): string {
  const day = date === undefined ? undefined : new Date(date);
  if (!day || Number.isNaN(day.getTime())) return strings('notifications.no_date');
  const format = (options: Intl.DateTimeFormatOptions) => getIntlDateTimeFormatter(locale, options).format(day);
  const time = () => format({ hour: '2-digit', minute: '2-digit', hourCycle: 'h23' });
  const now = new Date();
  const isOn = (other: Date) => other.toDateString() === day.toDateString();
  if (isOn(now)) return time();
  // The constructor rolls day 0 back into the month before, so 1 March leads to the last day of
  // February. Subtracting 24 hours could miss the day when the clocks change.
  if (isOn(new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1))) {
    return strings('notifications.yesterday', { time: time() });
  }
  const isThisYear = now.getFullYear() === day.getFullYear();
  return format({ month: 'short', day: 'numeric', ...(!isThisYear && { year: 'numeric' }) });
}
