import { getIntlNumberFormatter } from '~/util/intl';

export function getDecimalMark(locale: string): string {
  return getIntlNumberFormatter(locale, { minimumFractionDigits: 1, maximumFractionDigits: 1 }).format(1.1)[1] ?? '.';
}

/** A text with a point for its decimal mark and no other point, as the locale writes it. Nothing is grouped. */
export function withDecimalMark(locale: string, text: string): string {
  return text.replace('.', getDecimalMark(locale));
}

/** Groups the digits of a whole number of any length, and loses none of them. */
export function groupDigits(locale: string, digits: string): string {
  return getIntlNumberFormatter(locale, { useGrouping: true, maximumFractionDigits: 0 }).format(digits);
}
