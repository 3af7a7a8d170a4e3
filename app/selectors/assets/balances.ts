import {
  type BalanceChangeInputs,
  type BalanceChangePeriod,
  calculateBalanceChangeForAccountGroup,
  calculateBalanceChangeForAllWallets,
  calculateBalanceForAllWallets,
  type EnabledNetworkMap,
  type GroupBalanceRecord,
  getUnifiedBalanceForAccountGroup,
  getZeroGroupBalance,
  toTokenBalances,
  type WalletBalanceRecord,
  walletIdOf,
} from '@nembra/asset-views';
import { type CaipChainId, getHexEvmChainId } from '@nembra/primitives';
import { createSelector, createStructuredSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { isWalletAssetTestNetwork } from '~/util/assets';
import { selectAccountTreeControllerState, selectSelectedAccountGroupId } from '../accountTreeController';
import { keepEqualResult } from '../createDeepEqualSelector';
import { selectNetworkConfigurations } from '../networkController';
import { selectShowFiatInTestnets } from '../settings';
import { getStateForAssetSelector, selectEnabledChainIds } from './assetList';
import { selectAssetPreferences, selectAssetsBalance, selectAssetsInfo, selectAssetsPrice } from './assetsState';
import { getCurrencyRateControllerCurrentCurrency, selectHoldings } from './views';

// Each call of these factories creates a new selector, so a component must keep the one that it has created. Without a
// list of chains, they count the enabled networks.

export const selectAssetsControllerStateForBalances = createStructuredSelector({
  assetsBalance: selectAssetsBalance,
  assetsInfo: selectAssetsInfo,
  assetsPrice: selectAssetsPrice,
  assetPreferences: selectAssetPreferences,
  selectedCurrency: getCurrencyRateControllerCurrentCurrency,
});

const selectEnabledNetworkMap = createSelector([selectEnabledChainIds, selectShowFiatInTestnets], (ids, countsTests) =>
  toNetworkMap(ids.filter((chainId) => countsTests || !isWalletAssetTestNetwork(chainId))),
);

const selectRealNetworkMap = createSelector([selectNetworkConfigurations], (configurations) =>
  toNetworkMap(Object.keys(configurations).filter((chainId) => !isWalletAssetTestNetwork(chainId))),
);

const selectBalanceForAllWallets = createSelector(
  [selectAssetsControllerStateForBalances, selectAccountTreeControllerState, selectEnabledNetworkMap],
  calculateBalanceForAllWallets,
);

export const selectBalanceByAccountGroup = (groupId: string) =>
  keepEqualResult((state: RootState): GroupBalanceRecord => {
    const { wallets, userCurrency } = selectBalanceForAllWallets(state);
    return wallets[walletIdOf(groupId)]?.groups[groupId] ?? getZeroGroupBalance(groupId, userCurrency);
  });

export const selectBalanceByWallet = (walletId: string) =>
  keepEqualResult((state: RootState): WalletBalanceRecord => {
    const { wallets, userCurrency } = selectBalanceForAllWallets(state);
    return wallets[walletId] ?? { walletId, totalBalanceInUserCurrency: 0, userCurrency, groups: {} };
  });

/** Null without a selected group. */
export const selectBalanceBySelectedAccountGroup = (chainIds?: CaipChainId[]) =>
  createSelectGroupBalance(createSelectNetworkMap(chainIds));

export const selectUnifiedBalanceBySelectedAccountGroup = selectBalanceBySelectedAccountGroup;

/** The balance on all networks except test networks, enabled or not. Tokens without a price count as 0. */
export const selectAccountGroupBalanceForEmptyState = createSelectGroupBalance(selectRealNetworkMap);

export const selectBalanceChangeForAllWallets = (period: BalanceChangePeriod, chainIds?: CaipChainId[]) =>
  createSelector([createSelectChangeInputs(chainIds)], (inputs) => calculateBalanceChangeForAllWallets(inputs, period));

export const selectBalanceChangeByAccountGroup = (
  groupId: string,
  period: BalanceChangePeriod,
  chainIds?: CaipChainId[],
) =>
  createSelector([createSelectChangeInputs(chainIds)], (inputs) =>
    calculateBalanceChangeForAccountGroup(inputs, groupId, period),
  );

export const selectBalanceChangeBySelectedAccountGroup = (period: BalanceChangePeriod, chainIds?: CaipChainId[]) =>
  keepEqualResult(
    createSelector([createSelectChangeInputs(chainIds), selectSelectedAccountGroupId], (inputs, groupId) =>
      groupId ? calculateBalanceChangeForAccountGroup(inputs, groupId, period) : null,
    ),
  );

function createSelectGroupBalance(selectNetworkMap: (state: RootState) => EnabledNetworkMap) {
  return keepEqualResult(
    createSelector(
      [
        selectAssetsControllerStateForBalances,
        selectAccountTreeControllerState,
        selectSelectedAccountGroupId,
        selectNetworkMap,
      ],
      (assets, tree, groupId, map) => (groupId ? getUnifiedBalanceForAccountGroup(assets, tree, groupId, map) : null),
    ),
  );
}

// Include staked coins, as the total does.
const selectBalancesWithStaked = createSelector([selectHoldings], (holdings) =>
  toTokenBalances(holdings, { includeStaked: true }),
);

function createSelectChangeInputs(chainIds: CaipChainId[] | undefined) {
  return createSelector(
    [getStateForAssetSelector, selectBalancesWithStaked, createSelectNetworkMap(chainIds)],
    ({ networkConfigurationsByChainId, ...views }, tokenBalances, enabledNetworkMap): BalanceChangeInputs => ({
      ...views,
      tokenBalances,
      enabledNetworkMap,
    }),
  );
}

function createSelectNetworkMap(chainIds: CaipChainId[] | undefined): (state: RootState) => EnabledNetworkMap {
  if (!chainIds) return selectEnabledNetworkMap;
  const networkMap = toNetworkMap(chainIds);
  return () => networkMap;
}

function toNetworkMap(chainIds: readonly string[]): EnabledNetworkMap {
  const networkMap: EnabledNetworkMap = {};
  for (const chainId of chainIds) {
    const hexChainId = getHexEvmChainId(chainId);
    const namespace = hexChainId ? 'eip155' : chainId.slice(0, chainId.indexOf(':'));
    networkMap[namespace] = { ...networkMap[namespace], [hexChainId ?? chainId]: true };
  }
  return networkMap;
}
