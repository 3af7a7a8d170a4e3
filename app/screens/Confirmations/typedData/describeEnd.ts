import { locale, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';

/**
 * Formats a time ("Dec 26, 2026, 10:41 AM UTC"), or describes one beyond the calendar's range in words. Takes Unix
 * seconds as digits.
 */
export function describeEnd(seconds: string | undefined): string {
  const date = new Date(Number(seconds || Number.NaN) * 1000);
  if (Number.isNaN(date.getTime())) return strings('confirm.approval.ends_never');
  const look = { dateStyle: 'medium', timeStyle: 'short', timeZone: 'UTC' } as const;
  return strings('confirm.approval.utc_time', { time: getIntlDateTimeFormatter(locale, look).format(date) });
}
