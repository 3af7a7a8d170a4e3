import { getIntlDateTimeFormatter } from '@nembra/primitives';
import { locale, strings } from '~/locales/i18n';

/** The time of a moment today, the day of an earlier one. */
export function describeTime(time: number): string {
  const format = (options: Intl.DateTimeFormatOptions) => getIntlDateTimeFormatter(locale, options).format(time);
  return new Date(time).toDateString() === new Date().toDateString()
    ? strings('homepage.time_today', { time: format({ hour: 'numeric', minute: '2-digit' }) })
    : format({ day: 'numeric', month: 'short' });
}
