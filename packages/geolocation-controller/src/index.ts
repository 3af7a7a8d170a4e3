/** Keeps the country that the back end sees the user in. */

export { GeolocationApiService, type GeolocationApiServiceOptions } from './GeolocationApiService';
export { GeolocationController, getDefaultGeolocationControllerState } from './GeolocationController';
export { getUnknownGeolocationData, toLocationCode, UNKNOWN_LOCATION } from './location';
export type * from './types';
