import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags } from './index';

/** The hex chain ids of the popular networks that are not offered for adding. */
export const selectAdditionalNetworksBlacklistFeatureFlag = createSelector(
  [selectRemoteFeatureFlags],
  ({ additionalNetworksBlacklist }): unknown[] =>
    Array.isArray(additionalNetworksBlacklist) ? additionalNetworksBlacklist : [],
);

export const selectIsRpcFailoverEnabled = (state: RootState) =>
  selectRemoteFeatureFlags(state).walletFrameworkRpcFailoverEnabled;
