import {
  type AggregatedAsset,
  type AssetListState,
  type AssetsByChain,
  getTronResources,
  isTronSpecialAsset,
  selectAssetsBySelectedAccountGroup as listAssetsOfSelectedGroup,
  NO_TRON_RESOURCES,
  selectStakedPositions,
} from '@nembra/asset-views';
import { createSelector, createStructuredSelector } from 'reselect';
import type { RootState } from '~/store/types';
import {
  type AssetKey,
  getAssetKeyText,
  isAssetSupportActivation,
  mergeStakedSortAndDedupeAssets,
} from '~/util/assets';
import { AppLogger } from '~/util/logger';
import { selectInternalAccountsById } from '../accountsController';
import { selectAccountTreeControllerState, selectSelectedAccountGroup } from '../accountTreeController';
import { keepEqualResult } from '../createDeepEqualSelector';
import { selectEvmNetworkConfigurationsByChainId } from '../networkController';
import { selectEVMEnabledNetworks, selectNonEVMEnabledNetworks } from '../networkEnablementController';
import { selectTokenSortConfig } from '../preferencesController';
import { selectHideZeroBalanceTokens } from '../settings';
import { selectAssetsBalance, selectAssetsPrice } from './assetsState';
import * as views from './views';

const NO_ASSETS: AssetsByChain = Object.freeze({});

export const getStateForAssetSelector: (state: RootState) => AssetListState = createStructuredSelector({
  accountTree: (state: RootState) => selectAccountTreeControllerState(state).accountTree,
  selectedAccountGroup: (state: RootState) => selectAccountTreeControllerState(state).selectedAccountGroup,
  internalAccounts: createStructuredSelector({ accounts: selectInternalAccountsById }),
  allTokens: views.getTokensControllerAllTokens,
  allIgnoredTokens: views.getTokensControllerAllIgnoredTokens,
  tokenBalances: views.getTokenBalancesControllerTokenBalances,
  marketData: views.getTokenRatesControllerMarketData,
  assetsMetadata: views.getMultiChainAssetsControllerAssetsMetadata,
  accountsAssets: views.getMultiChainAssetsControllerAccountsAssets,
  allIgnoredAssets: views.getMultiChainAssetsControllerAllIgnoredAssets,
  balances: views.getMultiChainBalancesControllerBalances,
  conversionRates: views.getMultichainAssetsRatesControllerConversionRates,
  currencyRates: views.getCurrencyRateControllerCurrencyRates,
  currentCurrency: views.getCurrencyRateControllerCurrentCurrency,
  networkConfigurationsByChainId: selectEvmNetworkConfigurationsByChainId,
  accountsByChainId: views.getAccountTrackerControllerAccountsByChainId,
  assetsPrice: selectAssetsPrice,
});

export function callSelectAssetsBySelectedAccountGroup(state: AssetListState): AssetsByChain {
  try {
    return listAssetsOfSelectedGroup(state);
  } catch (error) {
    AppLogger.error(error, 'Failed to list the assets of the selected account');
    return NO_ASSETS;
  }
}

/** The selected account's assets on every network, by hex chain id for EVM chains and CAIP-2 id for the others. */
export const selectAssetsBySelectedAccountGroup = createSelector(
  [getStateForAssetSelector],
  callSelectAssetsBySelectedAccountGroup,
);

/** The selected account's staked native coins. */
export const selectStakedAssets = createSelector([getStateForAssetSelector], selectStakedPositions);

const selectAssetsByKey = createSelector([selectAssetsBySelectedAccountGroup, selectStakedAssets], (chains, staked) => {
  const assets = [...Object.values(chains).flat(), ...staked.map(({ stakedAsset }) => stakedAsset)];
  return new Map(assets.map((asset) => [getAssetKeyText({ ...asset, address: asset.assetId }), asset]));
});

/** The asset of a table row. It becomes a new object when any balance changes, so compare it by content. */
export function selectAssetByKey(
  state: RootState,
  key: Pick<AssetKey, 'address' | 'chainId'> & { isStaked?: boolean },
): AggregatedAsset | undefined {
  return selectAssetsByKey(state).get(getAssetKeyText(key));
}

/** The enabled networks, by hex chain id for EVM chains and CAIP-2 id for the others. */
export const selectEnabledChainIds = createSelector(
  [selectEVMEnabledNetworks, selectNonEVMEnabledNetworks],
  (evm, nonEvm): string[] => [...evm, ...nonEvm],
);

/** Creates a selector for the rows of a token list, in the user's sort order. */
export function createSelectSortedAssetsBySelectedAccountGroup(
  selectChainIds: (state: RootState) => readonly string[] = selectEnabledChainIds,
): (state: RootState) => AssetKey[] {
  return keepEqualResult(
    createSelector(
      [
        selectAssetsBySelectedAccountGroup,
        selectChainIds,
        selectTokenSortConfig,
        selectStakedAssets,
        selectHideZeroBalanceTokens,
      ],
      (chains: AssetsByChain, chainIds, sortConfig, staked, hidesZero) => {
        const assets = Object.entries(chains)
          .flatMap(([chainId, list]) => (chainIds.includes(chainId) ? list : []))
          .filter((asset) => !isTronSpecialAsset(asset.assetId) && !(hidesZero && isEmptyToken(asset)));
        return mergeStakedSortAndDedupeAssets(assets, staked, sortConfig);
      },
    ),
  );
}

export const selectSortedAssetsBySelectedAccountGroup = createSelectSortedAssetsBySelectedAccountGroup();

export const selectTronResourcesBySelectedAccountGroup = createSelector(
  [
    selectSelectedAccountGroup,
    selectNonEVMEnabledNetworks,
    selectAssetsBalance,
    selectAssetsPrice,
    views.getCurrencyRateControllerCurrentCurrency,
  ],
  (group, enabledChainIds, assetsBalance, assetsPrice, selectedCurrency) => {
    const chainIds = enabledChainIds.filter((chainId) => chainId.startsWith('tron:'));
    if (!group || chainIds.length === 0) return NO_TRON_RESOURCES;
    return getTronResources({ assetsBalance, assetsPrice, selectedCurrency }, { accountIds: group.accounts, chainIds });
  },
);

function isEmptyToken({ assetId, isNative, balance }: AggregatedAsset): boolean {
  return !isNative && !isAssetSupportActivation(assetId) && Number(balance ?? '0') === 0;
}
