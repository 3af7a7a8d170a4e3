import type { RootState } from '~/store/types';
import {
  selectMoneyAccountGeoBlockedCountries,
  selectMoneyEnableMoneyAccountFlag,
} from './featureFlagController/money';
import { isDetectedCountryAllowed } from './geolocationController';
import { selectMoneyAccountVaultConfig } from './moneyAccountController';

export const selectIsMoneyAccountGeoEligible = (state: RootState): boolean =>
  isDetectedCountryAllowed(state, selectMoneyAccountGeoBlockedCountries(state));

/** Whether the home speaks of the money account. */
export const selectIsMoneyAccountVisible = (state: RootState): boolean =>
  selectMoneyEnableMoneyAccountFlag(state) && selectIsMoneyAccountGeoEligible(state);

/** Whether there is anything to show of a money account: without its vault nothing can be read, added or taken out. */
export const selectIsMoneyAccountOffered = (state: RootState): boolean =>
  selectMoneyEnableMoneyAccountFlag(state) && selectMoneyAccountVaultConfig(state) !== undefined;
