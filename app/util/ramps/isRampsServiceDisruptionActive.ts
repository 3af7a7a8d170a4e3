import { UNKNOWN_LOCATION } from '@nembra/geolocation-controller';

/** Whether buying and selling is disrupted in the user's region. A country code includes all its regions. */
export function isRampsServiceDisruptionActive(
  regions: readonly string[],
  userRegion: { regionCode?: string } | null | undefined,
  detectedGeolocation: string | undefined,
): boolean {
  const detected = detectedGeolocation === UNKNOWN_LOCATION ? undefined : detectedGeolocation;
  const code = (userRegion?.regionCode ?? detected)?.toLowerCase();
  if (!code) return false;
  return regions
    .map((region) => region.trim().toLowerCase())
    .some((region) => region !== '' && (code === region || code.startsWith(`${region}-`)));
}
