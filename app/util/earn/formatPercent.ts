import { getIntlNumberFormatter } from '@nembra/primitives';
import { locale } from '~/locales/i18n';

/** "3.1%" for a rate in percent. */
export function formatPercent(percent: number | string, fixed = 1): string {
  const options = { minimumFractionDigits: fixed, maximumFractionDigits: fixed };
  return `${getIntlNumberFormatter(locale, options).format(Number(percent))}%`;
}
