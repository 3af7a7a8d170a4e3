import type { TokenRecord } from '~/util/assets';

/** Where the tokenised securities of Ondo may not be offered. */
export const ONDO_RESTRICTED_COUNTRIES: ReadonlySet<string> = new Set([
  ...['AF', 'DZ', 'BY', 'CA', 'CN', 'CU', 'KP', 'ER', 'IR', 'LY', 'MM', 'MA', 'NP', 'RU', 'SO', 'SS', 'SD', 'SY', 'US'],
  ...['VE', 'BR', 'HK', 'MY', 'SG', 'CH', 'GB', 'AT', 'BE', 'BG', 'HR', 'CY', 'CZ', 'DK', 'EE', 'FI', 'FR', 'DE', 'GR'],
  ...['HU', 'IE', 'IT', 'LV', 'LT', 'LU', 'MT', 'NL', 'PL', 'PT', 'RO', 'SK', 'SI', 'ES', 'SE', 'IS', 'LI', 'NO', 'UA'],
]);

/** Whether it depends on the place if a token may be traded. */
export const isRestrictedSomewhere = ({ aggregators }: Pick<TokenRecord, 'aggregators'>): boolean =>
  aggregators?.some((list) => list.toLowerCase() === 'ondo') ?? false;

/**
 * Whether a token must not be traded in a place, given by its country's code with or without a region. Nobody may where
 * the place is unknown.
 */
export function isRestrictedHere(token: Pick<TokenRecord, 'aggregators'>, place: string | undefined): boolean {
  const [country] = place?.split('-') ?? [];
  return isRestrictedSomewhere(token) && (!country || ONDO_RESTRICTED_COUNTRIES.has(country.toUpperCase()));
}
