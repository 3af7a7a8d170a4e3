import { getIntlDateTimeFormatter } from '@nembra/primitives';
import { locale, strings } from '~/locales/i18n';

/** Writes the time of day for today, and the date for any other day. */
export function describeTime(time: number): string {
  const format = (options: Intl.DateTimeFormatOptions) => getIntlDateTimeFormatter(locale, options).format(time);
  return new Date(time).toDateString() === new Date().toDateString()
    ? strings('homepage.time_today', { time: format({ hour: 'numeric', minute: '2-digit' }) })
    : format({ day: 'numeric', month: 'short' });
}
