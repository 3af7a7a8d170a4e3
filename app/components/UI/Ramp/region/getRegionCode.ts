import type { RampsCountry, RampsCountryState } from '@nembra/ramps-controller';

/** Returns a code such as "de" or "us-ca". A state's id may or may not contain its country's code. */
export function getRegionCode(
  { isoCode, id }: RampsCountry,
  state?: Pick<RampsCountryState, 'stateId'>,
): string | undefined {
  const country = (isoCode ?? id?.split('/').at(-1))?.toLowerCase();
  const stateId = state?.stateId?.toLowerCase();
  if (!country || !stateId) return country;
  return stateId.startsWith(`${country}-`) ? stateId : `${country}-${stateId}`;
}
