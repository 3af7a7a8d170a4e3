import type { RampsCountry } from '@nembra/ramps-controller';

export const DEFAULT_PHONE_TEMPLATE = '(XXX) XXX-XXXX';

const digitsOf = (text = '') => text.replace(/\D/g, '');

export const getPhonePrefixDigits = (country: RampsCountry | null | undefined): string =>
  digitsOf(country?.phone?.prefix);

/** Finds the country whose prefix the number begins with, trying the longest prefix first. Some countries share one. */
export function findCountryByPhonePrefix(
  countries: readonly RampsCountry[],
  text: string,
  preferred?: RampsCountry | null,
): RampsCountry | null {
  const typed = digitsOf(text);
  const matching = countries.filter((country) => {
    const prefix = getPhonePrefixDigits(country);
    return prefix !== '' && typed.startsWith(prefix);
  });
  const longest = Math.max(...matching.map((country) => getPhonePrefixDigits(country).length));
  const kept = matching.filter((country) => getPhonePrefixDigits(country).length === longest);
  return kept.find(({ isoCode }) => preferred && isoCode === preferred.isoCode) ?? kept[0] ?? null;
}

/** Removes the country prefix from a number. */
export function getLocalPhoneDigits(text: string, country: RampsCountry | null | undefined): string {
  const digits = digitsOf(text);
  const prefix = getPhonePrefixDigits(country);
  return prefix && digits.startsWith(prefix) ? digits.slice(prefix.length) : digits;
}

/** Formats digits with a template: "(XXX) XXX-XXXX" turns 4155 into "(415) 5". */
export function formatNumberToTemplate(value: string, template: string): string {
  const digits = digitsOf(value);
  if (!digits) return '';
  if (digits.length > template.split('X').length - 1) return digits;
  let written = '';
  let next = 0;
  for (const sign of template) {
    if (next === digits.length) break;
    written += sign === 'X' ? digits[next++] : sign;
  }
  return written;
}
