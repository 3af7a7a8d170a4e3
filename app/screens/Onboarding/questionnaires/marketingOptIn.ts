import { UNKNOWN_LOCATION } from '@nembra/geolocation-controller';

/** Where the law leaves the choice open the box is ticked at first; elsewhere people tick it themselves. */
export const getDefaultMarketingOptInChecked = (condition: boolean, location: string | undefined): boolean =>
  condition && isUsaGeolocationLocation(location);

export function isUsaGeolocationLocation(location: string | undefined): boolean {
  if (!location || location === UNKNOWN_LOCATION) return false;
  return location.toUpperCase().split('-')[0] === 'US';
}
