import { getLocaleLanguageCode } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';

/** "9:05 PM" or "21:05", depending on the user's language; empty for an invalid date. */
export function formatTime(value: number | string | Date | undefined): string {
  const time = new Date(value ?? Number.NaN);
  if (Number.isNaN(time.getTime())) return '';
  return getIntlDateTimeFormatter(getLocaleLanguageCode(), { hour: 'numeric', minute: '2-digit' }).format(time);
}
