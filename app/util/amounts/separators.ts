import { getIntlNumberFormatter } from '~/util/intl';

/** Groups the digits of a whole number of any length, and loses none of them. */
export function groupDigits(locale: string, digits: string): string {
  return getIntlNumberFormatter(locale, { useGrouping: true, maximumFractionDigits: 0 }).format(digits);
}
