import { getCountedPrice, isTronSpecialAsset, shouldIncludeNativeToken } from '@nembra/asset-views';
import { type AssetsControllerState, canComeUnasked } from '@nembra/assets-controller';
import {
  anyScopesMatch,
  type CaipAssetType,
  type CaipChainId,
  entriesOf,
  formatChainIdToCaip,
  getChainIdOfAsset,
  getHexEvmChainId,
  type InternalAccount,
  isNonEvmChainId,
  XlmScope,
} from '@nembra/primitives';
import { createSelector } from 'reselect';
import { AccountType } from '~/constants/onboarding';
import type { RootState } from '~/store/types';
import { isWalletAssetTestNetwork } from '~/util/assets';
import { selectSelectedAccountGroupInternalAccounts } from '../accountTreeController';
import { selectIsOffline } from '../connectivityController';
import { keepEqualResult } from '../createDeepEqualSelector';
import { selectNetworkConfigurationsByCaipChainId } from '../networkController';
import { selectBasicFunctionalityEnabled } from '../settings';
import { selectEnabledChainIds } from './assetList';
import { selectAssetsControllerState, selectAssetsPrice, selectBalanceStatus } from './assetsState';
import { selectKnownAssetIds, selectVouchedAssetIds } from './vouchedAssets';

/** How reliable the selected account's amounts on the enabled networks are. */
export type HoldingsStatus = {
  /** EVM networks whose balances were neither read nor failed to load since the app started. */
  unreadChainIds: CaipChainId[];
  /** Non-EVM chains whose balances were never read, and on which a restored wallet may have assets. */
  neverReadChainIds: CaipChainId[];
  /** True if at least one of `neverReadChainIds` is still loading, and has not failed. */
  awaitsOtherChains: boolean;
  /** Networks whose last read failed, as a whole or for a token that the account holds. */
  staleChainIds: CaipChainId[];
  hasFreshChain: boolean;
  /** Networks on which the account is known to have assets. */
  heldChainIds: CaipChainId[];
  /** True if the account has assets outside the test networks, but no price is known at all. */
  lacksPrices: boolean;
  /** The time of the oldest price in the total that could not be refreshed, or may not be. */
  oldPricesFrom?: number;
  /** True if an asset is missing from the total because its price could not be fetched. */
  lacksSomePrice: boolean;
  /**
   * True if a coin or a listed token is missing from the total because it has no price. Other tokens do not count:
   * anybody can send them.
   */
  holdsUnpriced: boolean;
  /** True if the account has assets on any network, enabled or not. */
  holdsAnything: boolean;
};

/** The enabled networks that are configured. */
export const selectShownChainIds = createSelector(
  [selectEnabledChainIds, selectNetworkConfigurationsByCaipChainId],
  (chainIds, configurations) => chainIds.map(formatChainIdToCaip).filter((chainId) => configurations[chainId]),
);

export const selectHoldingsStatus = keepEqualResult(
  createSelector(
    [
      selectSelectedAccountGroupInternalAccounts,
      selectShownChainIds,
      selectAssetsControllerState,
      selectBasicFunctionalityEnabled,
      selectKnownAssetIds,
      (state: RootState) => state.onboarding.accountType?.startsWith(AccountType.Imported),
    ],
    (accounts, chainIds, assets, asksForPrices, knownIds, isRestored): HoldingsStatus => {
      const { balanceStatus, staleBalances, stalePrices, assetsBalance, assetsPrice } = assets;
      const reads = chainIds.flatMap((chainId) => {
        const account = accounts.find(({ scopes }) => anyScopesMatch(scopes, toScope(chainId)));
        return account ? [{ chainId, status: balanceStatus[account.id]?.[chainId] }] : [];
      });
      const wasRead = (chainId: CaipChainId) =>
        accounts.some(
          ({ id }) =>
            balanceStatus[id]?.[chainId] === 'fresh' ||
            Object.keys(assetsBalance[id] ?? {}).some((key) => key.startsWith(`${chainId}/`)),
        );
      // The accounts of these chains are added after the home screen has rendered. Do not wait for Stellar, where there
      // may never be one.
      const isAwaited = (chainId: CaipChainId) =>
        isNonEvmChainId(chainId) && chainId !== XlmScope.Pubnet && !isWalletAssetTestNetwork(chainId);
      const neverReadChainIds =
        isRestored && accounts.some(({ options }) => options.entropy)
          ? chainIds.filter((chainId) => isAwaited(chainId) && !wasRead(chainId))
          : [];
      const held = listHeldAssetIds(accounts, assets);
      const holdingChains = new Set(held.map(getChainIdOfAsset));
      const heldChainIds = chainIds.filter((chainId) => holdingChains.has(chainId));
      const unreadAlone = new Set(accounts.flatMap(({ id }) => staleBalances[id] ?? []));
      const partlyRead = new Set(held.filter((id) => unreadAlone.has(id)).map(getChainIdOfAsset));
      const unpriced = new Set(stalePrices);
      const priceTimes = held
        .filter((id) => (!asksForPrices || unpriced.has(id)) && chainIds.includes(getChainIdOfAsset(id)))
        .map((id) => assetsPrice[id]?.lastUpdated);
      const lacksPrices = Object.keys(assetsPrice).length === 0 && !heldChainIds.every(isWalletAssetTestNetwork);
      const lacksPrice = (id: CaipAssetType) =>
        heldChainIds.includes(getChainIdOfAsset(id)) &&
        !isWalletAssetTestNetwork(getChainIdOfAsset(id)) &&
        (assets.assetsInfo[id]?.type === 'native' || knownIds.has(id)) &&
        !assetsPrice[id] &&
        !getCountedPrice(id, assets);
      const oldPriceTimes = priceTimes.filter((time) => time !== undefined);
      return {
        // Only EVM chains count here: a new wallet has nothing on other chains, and its home screen must not become
        // blank again when their accounts are added.
        unreadChainIds: reads
          .filter(({ chainId, status }) => !status && !isNonEvmChainId(chainId))
          .map(({ chainId }) => chainId),
        neverReadChainIds,
        awaitsOtherChains: neverReadChainIds.some(
          (chainId) => !accounts.some(({ id }) => balanceStatus[id]?.[chainId]),
        ),
        staleChainIds: reads
          .filter(({ chainId, status }) => status === 'stale' || partlyRead.has(chainId))
          .map(({ chainId }) => chainId),
        hasFreshChain: reads.some(({ status }) => status === 'fresh'),
        heldChainIds,
        lacksPrices,
        oldPricesFrom: oldPriceTimes.length > 0 ? Math.min(...oldPriceTimes) : undefined,
        lacksSomePrice: asksForPrices && oldPriceTimes.length < priceTimes.length,
        holdsUnpriced: asksForPrices && !lacksPrices && held.some(lacksPrice),
        holdsAnything: held.length > 0,
      };
    },
  ),
);

/**
 * Whether the account has assets on a network that lists and totals leave out. Test networks and unsolicited tokens do
 * not count.
 */
export const selectHoldsMoneyElsewhere = createSelector(
  [
    selectSelectedAccountGroupInternalAccounts,
    selectAssetsControllerState,
    selectVouchedAssetIds,
    selectShownChainIds,
    selectNetworkConfigurationsByCaipChainId,
  ],
  (accounts, assets, vouchedIds, shownChainIds, configurations): boolean => {
    // The native coin of an unlisted chain has an id like a token's, so check its type.
    const isTrusted = (assetId: CaipAssetType) =>
      assets.assetsInfo[assetId]?.type === 'native' || !canComeUnasked(assetId) || vouchedIds.has(assetId);
    return listHeldAssetIds(accounts, assets).some((assetId) => {
      const chainId = getChainIdOfAsset(assetId);
      const isLeftOut = chainId in configurations && !shownChainIds.includes(chainId);
      return isLeftOut && !isWalletAssetTestNetwork(chainId) && isTrusted(assetId);
    });
  },
);

/**
 * Whether the account's balances on a chain, or that of the given asset, are from an earlier read. The chain id may be
 * hex or CAIP-2.
 */
export function selectIsBalanceOld(
  state: RootState,
  accountId: string,
  chainId: string,
  assetId?: CaipAssetType,
): boolean {
  if (selectIsOffline(state) || selectBalanceStatus(state)[accountId]?.[formatChainIdToCaip(chainId)] === 'stale')
    return true;
  // The Moxels that read the other chains are stopped then.
  if (isNonEvmChainId(chainId) && !selectBasicFunctionalityEnabled(state)) return true;
  return Boolean(assetId && selectAssetsControllerState(state).staleBalances[accountId]?.includes(assetId));
}

/** Whether the asset's price is old because it could not be refreshed, or because requests are switched off. */
export function selectIsPriceOld(state: RootState, assetId: CaipAssetType): boolean {
  const { assetsPrice, stalePrices } = selectAssetsControllerState(state);
  return assetId in assetsPrice && (!selectBasicFunctionalityEnabled(state) || stalePrices.includes(assetId));
}

/** The time of the newest price; undefined without prices. */
export const selectPricesUpdatedAt = createSelector(
  [selectAssetsPrice],
  (prices) => Object.values(prices).reduce((newest, { lastUpdated }) => Math.max(newest, lastUpdated), 0) || undefined,
);

function listHeldAssetIds(
  accounts: readonly InternalAccount[],
  { assetsBalance, assetPreferences }: AssetsControllerState,
): CaipAssetType[] {
  return accounts
    .flatMap(({ id }) => entriesOf(assetsBalance[id]))
    .filter(
      ([id, { amount, leaving }]) => (Number(amount) > 0 || leaving) && !assetPreferences[id]?.hidden && isHolding(id),
    )
    .map(([id]) => id);
}

function toScope(chainId: CaipChainId): CaipChainId {
  return chainId.startsWith('eip155:') ? 'eip155:0' : chainId;
}

function isHolding(assetId: CaipAssetType): boolean {
  const hexChainId = assetId.includes('/slip44:') && getHexEvmChainId(getChainIdOfAsset(assetId));
  return hexChainId ? shouldIncludeNativeToken(hexChainId) : !isTronSpecialAsset(assetId);
}
