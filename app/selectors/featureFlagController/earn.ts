import type { RootState } from '~/store/types';
import {
  createGateSelector,
  DEFAULT_FEATURE_FLAG_VALUES,
  FeatureFlagNames,
  selectRemoteFeatureFlags,
} from '~/util/remoteFeatureFlag';

/** Whether stablecoins can be lent. */
export const selectStablecoinLendingEnabledFlag = createGateSelector('earnStablecoinLendingEnabled');
/** Whether TRX can be staked. */
export const selectTrxStakingEnabled = createGateSelector('trxStakingEnabled');
/** Whether earning has trouble that the user should know of. */
export const selectEarnServiceInterruptedFlag = createGateSelector('earnServiceInterrupted');

/** Whether TRX that has left its stake can be claimed here. Any value that says something switches it on. */
export const selectTronClaimUnstakedTrxButtonEnabled = (state: RootState): boolean => {
  const key = FeatureFlagNames.tronClaimUnstakedTrxButtonEnabled;
  return Boolean(selectRemoteFeatureFlags(state)[key] ?? DEFAULT_FEATURE_FLAG_VALUES[key]);
};
