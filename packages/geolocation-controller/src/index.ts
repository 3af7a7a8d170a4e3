export { GeolocationApiService, type GeolocationApiServiceOptions } from './GeolocationApiService';
export { GeolocationController, getDefaultGeolocationControllerState } from './GeolocationController';
export { getUnknownGeolocationData, toLocationCode, UNKNOWN_LOCATION } from './location';
export type * from './types';
