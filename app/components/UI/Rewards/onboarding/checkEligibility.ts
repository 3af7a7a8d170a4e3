import type { InternalAccount } from '@nembra/primitives';

export type Obstacle =
  'geo_check_fail' | 'not_supported_region' | 'not_supported_hardware_account' | 'not_supported_account_type';

type Situation = {
  optinAllowedForGeo: boolean | null;
  optinAllowedForGeoError: boolean;
  /** The accounts that would join. */
  accounts: readonly InternalAccount[];
  isOptInSupported(account: InternalAccount): boolean;
};

/**
 * Returns what keeps the user from joining, or undefined. A single hardware account excludes its whole group, because
 * the device would have to sign.
 */
export function checkEligibility({
  optinAllowedForGeo,
  optinAllowedForGeoError,
  accounts,
  isOptInSupported,
}: Situation): Obstacle | undefined {
  if (optinAllowedForGeoError && optinAllowedForGeo !== true) return 'geo_check_fail';
  if (optinAllowedForGeo === false) return 'not_supported_region';
  if (accounts.some(({ metadata }) => /hardware/i.test(metadata.keyring.type))) return 'not_supported_hardware_account';
  return accounts.some(isOptInSupported) ? undefined : 'not_supported_account_type';
}
