import { getIntlDateTimeFormatter } from '@nembra/primitives';
import { locale } from '~/locales/i18n';

/** "Dec 26, 2026, 10:41 AM": the app's format for a full date and time. */
export const formatDateAndTime = (time: number | Date): string =>
  getIntlDateTimeFormatter(locale, { dateStyle: 'medium', timeStyle: 'short' }).format(time);
