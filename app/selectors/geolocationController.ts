import { UNKNOWN_LOCATION } from '@nembra/geolocation-controller';
import type { RootState } from '~/store/types';

const ASIA_COUNTRIES = ['JP', 'KR', 'TW', 'CN', 'HK'];

export const selectGeolocationControllerState = (state: RootState) =>
  state.engine?.backgroundState?.GeolocationController;
export const selectGeolocationLocation = (state: RootState) => selectGeolocationControllerState(state)?.location;
/** Missing, "idle" and "loading" mean that the location is still to come. */
export const selectGeolocationStatus = (state: RootState) => selectGeolocationControllerState(state)?.status;

/** A country's code, with "-" and its region where that is known. Nothing while the location is not known. */
export function getDetectedGeolocation(state: RootState): string | undefined {
  const location = selectGeolocationLocation(state);
  return location && location !== UNKNOWN_LOCATION ? location : undefined;
}

/** In upper case and without its region, such as "US". Nothing while it is not known. */
export const selectDetectedCountry = (state: RootState): string | undefined =>
  getDetectedGeolocation(state)?.split('-')[0]?.toUpperCase();

export const selectIsUserInUS = (state: RootState): boolean => selectDetectedCountry(state) === 'US';

/** An entry blocks every country whose code begins with it. Whoever's country is unknown is not let in. */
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
