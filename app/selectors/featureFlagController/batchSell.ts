import { createSelector } from 'reselect';
import { isRemoteFeatureFlagOverrideActivated, selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';

export const FEATURE_FLAG_NAME = 'batchSell';
export const BATCH_SELL_REMOTE_FLAG_FALLBACK = false;
/** A switch of this build: false disables the feature, whatever the remote flag says. */
export const BATCH_SELL_ENABLED = true as boolean;

export const selectBatchSellEnabled = createSelector([selectRemoteFeatureFlags], (flags): boolean => {
  if (!BATCH_SELL_ENABLED) return false;
  if (isRemoteFeatureFlagOverrideActivated) return true;
  const flag = flags[FEATURE_FLAG_NAME] as { enabled?: unknown } | undefined;
  return typeof flag?.enabled === 'boolean' ? flag.enabled : BATCH_SELL_REMOTE_FLAG_FALLBACK;
});
