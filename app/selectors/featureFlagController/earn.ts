import type { RootState } from '~/store/types';
import {
  createGateSelector,
  DEFAULT_FEATURE_FLAG_VALUES,
  FeatureFlagNames,
  selectRemoteFeatureFlags,
} from '~/util/remoteFeatureFlag';

export const selectStablecoinLendingEnabledFlag = createGateSelector('earnStablecoinLendingEnabled');
export const selectTrxStakingEnabled = createGateSelector('trxStakingEnabled');
/** Whether the earning service has a disruption that the user should know about. */
export const selectEarnServiceInterruptedFlag = createGateSelector('earnServiceInterrupted');

/** Whether unstaked TRX can be claimed in the app. Any truthy value of the flag enables it. */
export const selectTronClaimUnstakedTrxButtonEnabled = (state: RootState): boolean => {
  const key = FeatureFlagNames.tronClaimUnstakedTrxButtonEnabled;
  return Boolean(selectRemoteFeatureFlags(state)[key] ?? DEFAULT_FEATURE_FLAG_VALUES[key]);
};
