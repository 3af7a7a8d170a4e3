import { UNKNOWN_LOCATION } from '@nembra/geolocation-controller';
import type { RootState } from '~/store/types';

const ASIA_COUNTRIES = ['JP', 'KR', 'TW', 'CN', 'HK'];

export const selectGeolocationControllerState = (state: RootState) =>
  state.engine?.backgroundState?.GeolocationController;
export const selectGeolocationLocation = (state: RootState) => selectGeolocationControllerState(state)?.location;
/** While this is undefined, "idle" or "loading", the location is not known yet. */
export const selectGeolocationStatus = (state: RootState) => selectGeolocationControllerState(state)?.status;

/** The country code, followed by "-" and the region if that is known. Undefined while the location is unknown. */
export function getDetectedGeolocation(state: RootState): string | undefined {
  const location = selectGeolocationLocation(state);
  return location && location !== UNKNOWN_LOCATION ? location : undefined;
}

/** The country code in upper case without a region, such as "US". Undefined while the location is unknown. */
export const selectDetectedCountry = (state: RootState): string | undefined =>
  getDetectedGeolocation(state)?.split('-')[0]?.toUpperCase();

export const selectIsUserInUS = (state: RootState): boolean => selectDetectedCountry(state) === 'US';

/**
 * Whether the user's country is allowed. An entry blocks every country whose code begins with it. An unknown country is
 * not allowed.
 */
export function isDetectedCountryAllowed(state: RootState, blockedCountries: readonly string[]): boolean {
  const country = selectDetectedCountry(state);
  return Boolean(country) && !blockedCountries.some((blocked) => country?.startsWith(blocked.toUpperCase()));
}

export function isAsiaGeolocationLocation(location: string | undefined): boolean {
  if (!location || location === UNKNOWN_LOCATION) return false;
  const [country = ''] = location.toUpperCase().split('-');
  return ASIA_COUNTRIES.includes(country);
}

export const selectIsUserInAsia = (state: RootState) => isAsiaGeolocationLocation(getDetectedGeolocation(state));
