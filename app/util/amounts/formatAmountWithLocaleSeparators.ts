import { getDecimalMark } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { groupDigits } from './separators';

/**
 * Writes an amount that the user is typing with the locale's separators. The digits of its fraction stay as typed, and
 * a text that is not a number is returned unchanged.
 */
export function formatAmountWithLocaleSeparators(amount: string): string {
  const [, sign, whole = '', fraction] = /^([+-]?)(\d*)(?:\.(\d*))?$/.exec(amount) ?? [];
  if (!whole && !fraction) return amount;
  try {
    const grouped = groupDigits(locale, whole.replace(/^0+/, '') || '0');
    return `${sign === '-' ? sign : ''}${grouped}${fraction === undefined ? '' : getDecimalMark(locale) + fraction}`;
  } catch {
    return amount;
  }
}
