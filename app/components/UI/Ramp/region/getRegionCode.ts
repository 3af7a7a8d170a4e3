import type { RampsCountry, RampsCountryState } from '@nembra/ramps-controller';

/** Such as "de" or "us-ca". A state's id may hold its country's code or not. */
export function getRegionCode(
  { isoCode, id }: RampsCountry,
  state?: Pick<RampsCountryState, 'stateId'>,
): string | undefined {
  const country = (isoCode ?? id?.split('/').at(-1))?.toLowerCase();
  const stateId = state?.stateId?.toLowerCase();
  if (!country || !stateId) return country;
  return stateId.startsWith(`${country}-`) ? stateId : `${country}-${stateId}`;
}
