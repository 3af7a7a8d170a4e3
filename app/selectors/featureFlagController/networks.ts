import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags } from './index';

/** The hex chain ids of popular networks that the user cannot add. */
export const selectAdditionalNetworksBlacklistFeatureFlag = createSelector(
  [selectRemoteFeatureFlags],
  ({ additionalNetworksBlacklist }): unknown[] =>
    Array.isArray(additionalNetworksBlacklist) ? additionalNetworksBlacklist : [],
);

export const selectIsRpcFailoverEnabled = (state: RootState) =>
  selectRemoteFeatureFlags(state).walletFrameworkRpcFailoverEnabled;
