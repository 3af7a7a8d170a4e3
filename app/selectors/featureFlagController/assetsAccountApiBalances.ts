import { createSelector } from 'reselect';
import { selectRemoteFeatureFlags } from '.';

export const FEATURE_FLAG_NAME = 'assetsAccountApiBalances';

const NO_CHAINS: readonly string[] = Object.freeze([]);

/** The chains for which the per-purpose balance controllers may use the accounts API. */
export const selectAssetsAccountApiBalancesEnabled = createSelector(selectRemoteFeatureFlags, (flags) =>
  Object.hasOwn(flags, FEATURE_FLAG_NAME) ? (flags[FEATURE_FLAG_NAME] as readonly string[]) : NO_CHAINS,
);
