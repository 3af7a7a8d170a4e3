import { getDecimalMark } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { groupDigits } from './separators';

/** An amount that is being typed, with the locale's marks. Its fraction stays as typed, and so does any other text. */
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
