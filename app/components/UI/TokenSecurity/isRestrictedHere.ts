import type { TokenRecord } from '~/util/assets';

/** Countries in which Ondo's tokenised securities may not be offered. */
export const ONDO_RESTRICTED_COUNTRIES: ReadonlySet<string> = new Set([
  ...['AF', 'DZ', 'BY', 'CA', 'CN', 'CU', 'KP', 'ER', 'IR', 'LY', 'MM', 'MA', 'NP', 'RU', 'SO', 'SS', 'SD', 'SY', 'US'],
  ...['VE', 'BR', 'HK', 'MY', 'SG', 'CH', 'GB', 'AT', 'BE', 'BG', 'HR', 'CY', 'CZ', 'DK', 'EE', 'FI', 'FR', 'DE', 'GR'],
  ...['HU', 'IE', 'IT', 'LV', 'LT', 'LU', 'MT', 'NL', 'PL', 'PT', 'RO', 'SK', 'SI', 'ES', 'SE', 'IS', 'LI', 'NO', 'UA'],
]);

/** Whether the token is restricted in some countries. */
export const isRestrictedSomewhere = ({ aggregators }: Pick<TokenRecord, 'aggregators'>): boolean =>
  aggregators?.some((list) => list.toLowerCase() === 'ondo') ?? false;

/**
 * Whether the token is restricted in a place, given as a country code with or without a region. A restricted token is
 * also blocked while the place is unknown.
 */
export function isRestrictedHere(token: Pick<TokenRecord, 'aggregators'>, place: string | undefined): boolean {
  const [country] = place?.split('-') ?? [];
  return isRestrictedSomewhere(token) && (!country || ONDO_RESTRICTED_COUNTRIES.has(country.toUpperCase()));
}
