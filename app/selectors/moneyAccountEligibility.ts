import type { RootState } from '~/store/types';
import {
  selectMoneyAccountGeoBlockedCountries,
  selectMoneyEnableMoneyAccountFlag,
} from './featureFlagController/money';
import { getDetectedGeolocation } from './geolocationController';
import { selectMoneyAccountVaultConfig } from './moneyAccountController';

/** An entry blocks every country whose code begins with it. Whoever's country is unknown is not eligible. */
export function selectIsMoneyAccountGeoEligible(state: RootState): boolean {
  const country = getDetectedGeolocation(state)?.split('-')[0]?.toUpperCase();
  if (!country) return false;
  return !selectMoneyAccountGeoBlockedCountries(state).some((blocked) => country.startsWith(blocked.toUpperCase()));
}

/** Whether there is anything to show of a money account: without its vault nothing can be read, added or taken out. */
export const selectIsMoneyAccountOffered = (state: RootState): boolean =>
  selectMoneyEnableMoneyAccountFlag(state) && selectMoneyAccountVaultConfig(state) !== undefined;
