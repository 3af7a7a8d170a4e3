import {
  toAccountsByChainId,
  toAllIgnoredTokens,
  toAllTokens,
  toCurrencyRates,
  toMarketData,
  toMultichainAccountsAssets,
  toMultichainAssetsMetadata,
  toMultichainBalances,
  toMultichainConversionRates,
  toMultichainIgnoredAssets,
  toTokenBalances,
} from '@nembra/asset-views';
import { createSelector, createStructuredSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { selectInternalAccountsById } from '../accountsController';
import { selectEvmNetworkConfigurationsByChainId } from '../networkController';
import {
  selectAssetPreferences,
  selectAssetsBalance,
  selectAssetsControllerState,
  selectAssetsInfo,
  selectAssetsPrice,
  selectCustomAssets,
} from './assetsState';

// The same fields as in the per-purpose controllers, which only copy `AssetsController`. Screens derive them from its
// state directly, so that the conversion is shared and all fields are from the same moment.

export const selectHoldings = createStructuredSelector({
  assetsBalance: selectAssetsBalance,
  assetsInfo: selectAssetsInfo,
  customAssets: selectCustomAssets,
  assetPreferences: selectAssetPreferences,
  accounts: selectInternalAccountsById,
});

const selectRates = createStructuredSelector({
  assetsPrice: selectAssetsPrice,
  assetsInfo: selectAssetsInfo,
  networkConfigurationsByChainId: selectEvmNetworkConfigurationsByChainId,
});

export const getAccountTrackerControllerAccountsByChainId = createSelector([selectHoldings], toAccountsByChainId);
export const getTokensControllerAllTokens = createSelector([selectHoldings], toAllTokens);
export const getTokensControllerAllIgnoredTokens = createSelector([selectHoldings], toAllIgnoredTokens);
export const getTokenBalancesControllerTokenBalances = createSelector([selectHoldings], toTokenBalances);

export const getCurrencyRateControllerCurrentCurrency = (state: RootState) =>
  selectAssetsControllerState(state).selectedCurrency;
export const getCurrencyRateControllerCurrencyRates = createSelector([selectRates], toCurrencyRates);
export const getTokenRatesControllerMarketData = createSelector(
  [selectRates, getCurrencyRateControllerCurrencyRates],
  toMarketData,
);

export const getMultiChainBalancesControllerBalances = createSelector([selectHoldings], toMultichainBalances);
export const getMultiChainAssetsControllerAccountsAssets = createSelector([selectHoldings], toMultichainAccountsAssets);
export const getMultiChainAssetsControllerAllIgnoredAssets = createSelector(
  [selectHoldings],
  toMultichainIgnoredAssets,
);
export const getMultiChainAssetsControllerAssetsMetadata = createSelector([selectAssetsInfo], (assetsInfo) =>
  toMultichainAssetsMetadata({ assetsInfo }),
);
export const getMultichainAssetsRatesControllerConversionRates = createSelector([selectAssetsPrice], (assetsPrice) =>
  toMultichainConversionRates({ assetsPrice }),
);
