import type { GeolocationData } from './types';

/** Stands for a location that the service does not know. */
export const UNKNOWN_LOCATION = 'UNKNOWN';

export function getUnknownGeolocationData(): GeolocationData {
  return {};
}

/** "US-NY" for a region, or the country alone. */
export function toLocationCode({ country, region }: GeolocationData): string {
  if (!country) return UNKNOWN_LOCATION;
  return (region ? `${country}-${region}` : country).toUpperCase();
}
