import { isTronSpecialAsset, shouldIncludeNativeToken } from '@nembra/asset-views';
import {
  anyScopesMatch,
  type CaipAssetType,
  type CaipChainId,
  formatChainIdToCaip,
  getChainIdOfAsset,
  getHexEvmChainId,
} from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { isWalletAssetTestNetwork } from '~/util/assets';
import { selectSelectedAccountGroupInternalAccounts } from '../accountTreeController';
import { selectIsOffline } from '../connectivityController';
import { keepEqualResult } from '../createDeepEqualSelector';
import { selectNetworkConfigurationsByCaipChainId } from '../networkController';
import { selectEnabledChainIds } from './assetList';
import { selectAssetsControllerState, selectAssetsPrice, selectBalanceStatus } from './assetsState';

/** How far the selected account's amounts on the enabled networks can be relied on. */
export type HoldingsStatus = {
  /** Networks that have neither answered nor failed since the app started. */
  unreadChainIds: CaipChainId[];
  /** Networks whose last read failed. */
  staleChainIds: CaipChainId[];
  hasFreshChain: boolean;
  /** Networks on which the account is known to hold something. */
  heldChainIds: CaipChainId[];
  /** It holds something outside the test networks, and no price is known at all. */
  lacksPrices: boolean;
  /** On any network, enabled or not. */
  holdsAnything: boolean;
};

/** The enabled networks that are configured. */
export const selectShownChainIds = createSelector(
  [selectEnabledChainIds, selectNetworkConfigurationsByCaipChainId],
  (chainIds, configurations) => chainIds.map(formatChainIdToCaip).filter((chainId) => configurations[chainId]),
);

export const selectHoldingsStatus = keepEqualResult(
  createSelector(
    [selectSelectedAccountGroupInternalAccounts, selectShownChainIds, selectAssetsControllerState],
    (accounts, chainIds, { balanceStatus, assetsBalance, assetsPrice, assetPreferences }): HoldingsStatus => {
      const reads = chainIds.flatMap((chainId) => {
        const account = accounts.find(({ scopes }) => anyScopesMatch(scopes, toScope(chainId)));
        return account ? [{ chainId, status: balanceStatus[account.id]?.[chainId] }] : [];
      });
      const held = accounts
        .flatMap(({ id }) => Object.entries(assetsBalance[id] ?? {}) as [CaipAssetType, { amount: string }][])
        .filter(([id, { amount }]) => Number(amount) > 0 && !assetPreferences[id]?.hidden && isHolding(id));
      const holdingChains = new Set(held.map(([assetId]) => getChainIdOfAsset(assetId)));
      const heldChainIds = chainIds.filter((chainId) => holdingChains.has(chainId));
      return {
        unreadChainIds: reads.filter(({ status }) => !status).map(({ chainId }) => chainId),
        staleChainIds: reads.filter(({ status }) => status === 'stale').map(({ chainId }) => chainId),
        hasFreshChain: reads.some(({ status }) => status === 'fresh'),
        heldChainIds,
        lacksPrices: Object.keys(assetsPrice).length === 0 && !heldChainIds.every(isWalletAssetTestNetwork),
        holdsAnything: held.length > 0,
      };
    },
  ),
);

/** Whether the amounts of an account on a chain, given in either form, are those of an earlier read. */
export const selectIsBalanceOld = (state: RootState, accountId: string, chainId: string) =>
  selectIsOffline(state) || selectBalanceStatus(state)[accountId]?.[formatChainIdToCaip(chainId)] === 'stale';

/** When the newest price arrived; nothing without one. */
export const selectPricesUpdatedAt = createSelector(
  [selectAssetsPrice],
  (prices) => Object.values(prices).reduce((newest, { lastUpdated }) => Math.max(newest, lastUpdated), 0) || undefined,
);

function toScope(chainId: CaipChainId): CaipChainId {
  return chainId.startsWith('eip155:') ? 'eip155:0' : chainId;
}

function isHolding(assetId: CaipAssetType): boolean {
  const hexChainId = assetId.includes('/slip44:') && getHexEvmChainId(getChainIdOfAsset(assetId));
  return hexChainId ? shouldIncludeNativeToken(hexChainId) : !isTronSpecialAsset(assetId);
}
