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
  const formatter = getIntlNumberFormatter(locale, { useGrouping: true, maximumFractionDigits: 0 });
  if (Number.isSafeInteger(Number(digits))) return formatter.format(Number(digits));
  // The phone's formatter turns whatever it is given into a floating-point number.
  const separator = /\D/.exec(formatter.format(1_000_000))?.[0] ?? '';
  return digits.replace(/\B(?=(\d{3})+$)/g, separator);
}
