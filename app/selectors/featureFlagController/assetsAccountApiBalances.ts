import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags } from '.';

export const FEATURE_FLAG_NAME = 'assetsAccountApiBalances';

const NO_CHAINS: readonly string[] = Object.freeze([]);

/** The ids of the chains on which the per-purpose balance controllers may ask the accounts service. */
export const selectAssetsAccountApiBalancesEnabled = createSelector(selectRemoteFeatureFlags, (flags) =>
  Object.hasOwn(flags, FEATURE_FLAG_NAME) ? (flags[FEATURE_FLAG_NAME] as readonly string[]) : NO_CHAINS,
);

export const ACCOUNTS_API_VERSION_FLAG = 'assetsAccountApiVersion';

/** The version of the accounts service that the wallet reads balances in. */
export const selectAccountsApiVersion = (state: RootState): 5 | 6 =>
  selectRemoteFeatureFlags(state)[ACCOUNTS_API_VERSION_FLAG] === 6 ? 6 : 5;
