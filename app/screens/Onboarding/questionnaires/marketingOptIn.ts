import { UNKNOWN_LOCATION } from '@nembra/geolocation-controller';

/** The box is ticked in advance only in the USA, where the law allows it; elsewhere users must tick it themselves. */
export const getDefaultMarketingOptInChecked = (condition: boolean, location: string | undefined): boolean =>
  condition && isUsaGeolocationLocation(location);

export function isUsaGeolocationLocation(location: string | undefined): boolean {
  if (!location || location === UNKNOWN_LOCATION) return false;
  return location.toUpperCase().split('-')[0] === 'US';
}
