import { isTronSpecialAsset, shouldIncludeNativeToken } from '@nembra/asset-views';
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
import { selectVouchedAssetIds } from './vouchedAssets';

/** How far the selected account's amounts on the enabled networks can be relied on. */
export type HoldingsStatus = {
  /** EVM networks that have neither answered nor failed since the app started. */
  unreadChainIds: CaipChainId[];
  /** The other chains on which a restored phrase may hold something that has never been read. */
  neverReadChainIds: CaipChainId[];
  /** Of those, at least one has not failed to answer either. */
  awaitsOtherChains: boolean;
  /** Networks whose last read failed, as a whole or for a token that the account holds. */
  staleChainIds: CaipChainId[];
  hasFreshChain: boolean;
  /** Networks on which the account is known to hold something. */
  heldChainIds: CaipChainId[];
  /** It holds something outside the test networks, and no price is known at all. */
  lacksPrices: boolean;
  /** When the oldest price arrived that is in the total and could not be fetched again. */
  oldPricesFrom?: number;
  /** Something is missing from the total because its price could not be fetched. */
  lacksSomePrice: boolean;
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
    [
      selectSelectedAccountGroupInternalAccounts,
      selectShownChainIds,
      selectAssetsControllerState,
      selectBasicFunctionalityEnabled,
      (state: RootState) => state.onboarding.accountType === AccountType.Imported,
    ],
    (accounts, chainIds, assets, asksForPrices, isRestored): HoldingsStatus => {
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
      // Their accounts join after the home has been drawn. On Stellar there may never be one.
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
      const oldPriceTimes = priceTimes.filter((time) => time !== undefined);
      return {
        // A new wallet holds nothing on other chains: its home does not go blank again when their accounts join.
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
        lacksPrices: Object.keys(assetsPrice).length === 0 && !heldChainIds.every(isWalletAssetTestNetwork),
        oldPricesFrom: oldPriceTimes.length > 0 ? Math.min(...oldPriceTimes) : undefined,
        lacksSomePrice: asksForPrices && oldPriceTimes.length < priceTimes.length,
        holdsAnything: held.length > 0,
      };
    },
  ),
);

/**
 * Whether the account holds something on a network that lists and totals leave out. What anybody may have sent does not
 * count, nor do test networks.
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
    // The coin of a chain that nobody lists has the id of a token.
    const isTrusted = (assetId: CaipAssetType) =>
      assets.assetsInfo[assetId]?.type === 'native' || !canComeUnasked(assetId) || vouchedIds.has(assetId);
    return listHeldAssetIds(accounts, assets).some((assetId) => {
      const chainId = getChainIdOfAsset(assetId);
      const isLeftOut = chainId in configurations && !shownChainIds.includes(chainId);
      return isLeftOut && !isWalletAssetTestNetwork(chainId) && isTrusted(assetId);
    });
  },
);

/** Whether the amounts of an account on a chain, given in either form, or that of this asset are those of an earlier read. */
export function selectIsBalanceOld(
  state: RootState,
  accountId: string,
  chainId: string,
  assetId?: CaipAssetType,
): boolean {
  if (selectIsOffline(state) || selectBalanceStatus(state)[accountId]?.[formatChainIdToCaip(chainId)] === 'stale')
    return true;
  return Boolean(assetId && selectAssetsControllerState(state).staleBalances[accountId]?.includes(assetId));
}

/** Whether the asset has a price that could not be fetched again, or may not be. */
export function selectIsPriceOld(state: RootState, assetId: CaipAssetType): boolean {
  const { assetsPrice, stalePrices } = selectAssetsControllerState(state);
  return assetId in assetsPrice && (!selectBasicFunctionalityEnabled(state) || stalePrices.includes(assetId));
}

/** When the newest price arrived; nothing without one. */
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
    .filter(([id, { amount }]) => Number(amount) > 0 && !assetPreferences[id]?.hidden && isHolding(id))
    .map(([id]) => id);
}

function toScope(chainId: CaipChainId): CaipChainId {
  return chainId.startsWith('eip155:') ? 'eip155:0' : chainId;
}

function isHolding(assetId: CaipAssetType): boolean {
  const hexChainId = assetId.includes('/slip44:') && getHexEvmChainId(getChainIdOfAsset(assetId));
  return hexChainId ? shouldIncludeNativeToken(hexChainId) : !isTronSpecialAsset(assetId);
}
