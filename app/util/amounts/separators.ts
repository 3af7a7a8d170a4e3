import { getIntlNumberFormatter } from '~/util/intl';

/** Adds the locale's group separators to a whole number of any length, without loss of precision. */
export function groupDigits(locale: string, digits: string): string {
  return getIntlNumberFormatter(locale, { useGrouping: true, maximumFractionDigits: 0 }).format(digits);
}
