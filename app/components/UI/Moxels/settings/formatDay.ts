/*
 * Formats a timestamp in milliseconds as a short date in the app's locale.
 */
import { getIntlDateTimeFormatter } from '@nembra/primitives';
import { locale } from '~/locales/i18n';

export const formatDay = (time: number) =>
  getIntlDateTimeFormatter(locale, { day: 'numeric', month: 'short', year: 'numeric' }).format(time);
