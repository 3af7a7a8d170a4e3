/*
 * Builds the date text from parts: the locale shapes only the month and the time, while the order
 * and the word "at" stay fixed.
 */
import { locale } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';

/** "Dec 27, 2026 at 6:45 PM", in the phone's time zone. */
export function formatActivityDate(ms: number): string {
  const date = new Date(ms);
  const month = getIntlDateTimeFormatter(locale, { month: 'short' }).format(date);
  const time = getIntlDateTimeFormatter(locale, { hour: 'numeric', minute: 'numeric', hour12: true }).format(date);
  return `${month} ${date.getDate()}, ${date.getFullYear()} at ${time}`;
}
