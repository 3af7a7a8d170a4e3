import type { RootState } from '~/store/types';
import {
  DEFAULT_FEATURE_FLAG_VALUES,
  FeatureFlagNames,
  selectRemoteFeatureFlags,
  validatedVersionGatedFeatureFlag,
} from '~/util/remoteFeatureFlag';

const isOn = (key: string) => (state: RootState) =>
  validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state)[key]) ?? false;

/** Whether stablecoins can be lent. */
export const selectStablecoinLendingEnabledFlag = isOn('earnStablecoinLendingEnabled');
/** Whether TRX can be staked. */
export const selectTrxStakingEnabled = isOn('trxStakingEnabled');
/** Whether earning has trouble that the user should know of. */
export const selectEarnServiceInterruptedFlag = isOn('earnServiceInterrupted');

/** Whether TRX that has left its stake can be claimed here. Any value that says something switches it on. */
export const selectTronClaimUnstakedTrxButtonEnabled = (state: RootState): boolean => {
  const key = FeatureFlagNames.tronClaimUnstakedTrxButtonEnabled;
  return Boolean(selectRemoteFeatureFlags(state)[key] ?? DEFAULT_FEATURE_FLAG_VALUES[key]);
};
