import { UNKNOWN_LOCATION } from '@nembra/geolocation-controller';
import type { RootState } from '~/store/types';

const ASIA_COUNTRIES = ['JP', 'KR', 'TW', 'CN', 'HK'];

export const selectGeolocationControllerState = (state: RootState) =>
  state.engine?.backgroundState?.GeolocationController;
export const selectGeolocationLocation = (state: RootState) => selectGeolocationControllerState(state)?.location;
/** Missing, "idle" and "loading" mean that the location is still to come. */
export const selectGeolocationStatus = (state: RootState) => selectGeolocationControllerState(state)?.status;

export function isAsiaGeolocationLocation(location: string | undefined): boolean {
  if (!location || location === UNKNOWN_LOCATION) return false;
  const [country = ''] = location.toUpperCase().split('-');
  return ASIA_COUNTRIES.includes(country);
}

export const selectIsUserInAsia = (state: RootState) => isAsiaGeolocationLocation(selectGeolocationLocation(state));
