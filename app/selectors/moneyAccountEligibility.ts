import type { RootState } from '~/store/types';
import {
  selectMoneyAccountGeoBlockedCountries,
  selectMoneyEnableMoneyAccountFlag,
} from './featureFlagController/money';
import { isDetectedCountryAllowed } from './geolocationController';
import { selectMoneyAccountVaultConfig } from './moneyAccountController';

export const selectIsMoneyAccountGeoEligible = (state: RootState): boolean =>
  isDetectedCountryAllowed(state, selectMoneyAccountGeoBlockedCountries(state));

export const selectIsMoneyAccountVisible = (state: RootState): boolean =>
  selectMoneyEnableMoneyAccountFlag(state) && selectIsMoneyAccountGeoEligible(state);

/**
 * Whether money accounts can be used. Without the vault's configuration, their balance cannot be read, and no money can
 * be added or withdrawn.
 */
export const selectIsMoneyAccountOffered = (state: RootState): boolean =>
  selectMoneyEnableMoneyAccountFlag(state) && selectMoneyAccountVaultConfig(state) !== undefined;
