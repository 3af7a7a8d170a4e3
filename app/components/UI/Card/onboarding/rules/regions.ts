import type { CardRegion, CardRegistrationSettings } from '@nembra/card-controller';

/** A country in the list. */
export type Region = { key: string; name: string; emoji: string; areaCode?: string };

const FIRST_FLAG_LETTER = 0x1f1e6;

/** The flag of a country is written with its two letters. */
export const toFlagEmoji = (code: string): string =>
  /^[A-Z]{2}$/.test(code)
    ? String.fromCodePoint(...[...code].map((letter) => FIRST_FLAG_LETTER + letter.charCodeAt(0) - 65))
    : '';

/** Returns all countries that an issuer lists, including those that none serves yet. */
export function listRegions(
  settings: CardRegistrationSettings | undefined,
  served: readonly CardRegion[] | undefined,
): Region[] {
  const regions = (settings?.countries ?? []).map(({ iso3166alpha2, name, callingCode }): Region => {
    const key = iso3166alpha2.toUpperCase();
    return { key, name, emoji: toFlagEmoji(key), areaCode: callingCode ?? undefined };
  });
  const known = new Set(regions.map(({ key }) => key));
  for (const { code } of served ?? []) {
    const key = code.toUpperCase();
    if (!known.has(key)) regions.push({ key, name: key, emoji: toFlagEmoji(key) });
  }
  return regions.sort((left, right) => left.name.localeCompare(right.name));
}
