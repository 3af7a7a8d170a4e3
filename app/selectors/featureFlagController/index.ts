export { selectBatchSellEnabled } from './batchSell';

import type { FeatureFlags, RemoteFeatureFlagControllerState } from '@nembra/remote-feature-flag-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import {
  FeatureFlagNames,
  getFeatureFlagValue,
  isBasicFunctionalityOn,
  isStellarAccountsFeatureEnabled,
  NO_FLAGS,
  selectRemoteFeatureFlags,
  selectRemoteFeatureFlagsUnfiltered,
} from '~/util/remoteFeatureFlag';
import { selectMinimumVersionsFrom } from './minimumVersions';

export { defaultValues, FEATURE_FLAG_NAME } from './minimumVersions';
export { selectRemoteFeatureFlags, selectRemoteFeatureFlagsUnfiltered };

const NO_GROUPS: Record<string, string> = Object.freeze({});
export const DEFAULT_LEGACY_IOS_GOOGLE_CONFIG_ENABLED = true;

export const selectRemoteFeatureFlagControllerState = (
  state: RootState,
): RemoteFeatureFlagControllerState | undefined => state.engine?.backgroundState?.RemoteFeatureFlagController;

export const selectRawFeatureFlags = selectRemoteFeatureFlagsUnfiltered;

export const selectRawRemoteFeatureFlags = (state: RootState): FeatureFlags =>
  selectRemoteFeatureFlagControllerState(state)?.rawRemoteFeatureFlags ?? NO_FLAGS;

export const selectLocalOverrides = (state: RootState): FeatureFlags =>
  selectRemoteFeatureFlagControllerState(state)?.localOverrides ?? NO_FLAGS;

export const selectFeatureFlagThresholdGroups = (state: RootState): Record<string, string> =>
  (isBasicFunctionalityOn(state) && selectRemoteFeatureFlagControllerState(state)?.featureFlagThresholdGroups) ||
  NO_GROUPS;

export const selectIsSolanaTestnetEnabled = (state: RootState) => selectRemoteFeatureFlags(state).solanaTestnetsEnabled;
export const selectIsBitcoinTestnetEnabled = (state: RootState) =>
  selectRemoteFeatureFlags(state).bitcoinTestnetsEnabled;
export const selectIsStellarAccountsEnabled = (state: RootState) =>
  isStellarAccountsFeatureEnabled(selectRemoteFeatureFlags(state).stellarAccounts);

/** The oldest builds and system versions that are still supported. */
export const selectMobileMinimumVersions = createSelector([selectRemoteFeatureFlags], selectMinimumVersionsFrom);
export const selectAppMinimumBuild = (state: RootState) => selectMobileMinimumVersions(state).appMinimumBuild;
export const selectAppleMinimumOS = (state: RootState) => selectMobileMinimumVersions(state).appleMinimumOS;
export const selectAndroidMinimumAPI = (state: RootState) =>
  selectMobileMinimumVersions(state).androidMinimumAPIVersion;

export const selectLegacyIosGoogleConfigEnabled = (state: RootState): boolean => {
  const flags = selectRemoteFeatureFlags(state);
  const key = FeatureFlagNames.legacyIosGoogleConfigEnabled;
  const isEnabled = Object.hasOwn(flags, key) ? Boolean(flags[key]) : DEFAULT_LEGACY_IOS_GOOGLE_CONFIG_ENABLED;
  return getFeatureFlagValue(undefined, isEnabled);
};
