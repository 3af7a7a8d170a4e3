import type { RampsCountry, RampsCountryState, UserRegion } from './catalogue';

const REGIONS_PATH = '/regions/';

/** Finds the country and state for a code such as "us-ca", ignoring case. */
export function findRegionFromCode(code: string, countries: readonly RampsCountry[]): UserRegion | null {
  const regionCode = normalizeRegionCode(code);
  const [countryCode = '', stateCode] = regionCode.split('-');
  const country = countries.find((one) => isCountry(one, countryCode));
  if (!country) return null;
  return { country, state: (stateCode && country.states?.find((one) => isState(one, stateCode))) || null, regionCode };
}

export function normalizeRegionCode(code: string): string {
  return code.toLowerCase().trim();
}

function isCountry({ isoCode, id }: RampsCountry, code: string): boolean {
  if (!code) return false;
  if (isoCode?.toLowerCase() === code) return true;
  const path = id?.toLowerCase() ?? '';
  if (path.startsWith(REGIONS_PATH)) return path.slice(REGIONS_PATH.length).split('/')[0] === code;
  return path === code || path.endsWith(`/${code}`);
}

function isState({ stateId, id }: RampsCountryState, code: string): boolean {
  const path = id?.toLowerCase() ?? '';
  return stateId?.toLowerCase() === code || path.includes(`-${code}`) || path.endsWith(`/${code}`);
}
