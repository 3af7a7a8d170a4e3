import { createSelector } from '@reduxjs/toolkit';
import { selectRemoteFeatureFlags } from './index';

export const FEATURE_FLAG_NAME = 'gasFeesSponsoredNetwork';

/** Returns a function that tells whether a chain's network fees are sponsored. */
export const getGasFeesSponsoredNetworkEnabled = createSelector([selectRemoteFeatureFlags], (flags) => {
  const flag = flags[FEATURE_FLAG_NAME];
  const byChainId = (typeof flag === 'object' && flag !== null ? flag : {}) as Record<string, unknown>;
  return (chainId: string) => Boolean(byChainId[chainId]);
});
