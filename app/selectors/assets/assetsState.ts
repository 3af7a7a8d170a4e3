import type { AssetsControllerState } from '@nembra/assets-controller';
import type { RootState } from '~/store/types';

const NOTHING: AssetsControllerState = {
  assetsBalance: {},
  assetsInfo: {},
  assetsPrice: {},
  customAssets: {},
  assetPreferences: {},
  balanceStatus: {},
  staleBalances: {},
  stalePrices: [],
  selectedCurrency: 'usd',
};

export const selectAssetsControllerState = (state: RootState) =>
  state.engine.backgroundState.AssetsController ?? NOTHING;

export const selectAssetsBalance = (state: RootState) => selectAssetsControllerState(state).assetsBalance;
export const selectAssetsInfo = (state: RootState) => selectAssetsControllerState(state).assetsInfo;
export const selectAssetsPrice = (state: RootState) => selectAssetsControllerState(state).assetsPrice;
export const selectCustomAssets = (state: RootState) => selectAssetsControllerState(state).customAssets;
export const selectAssetPreferences = (state: RootState) => selectAssetsControllerState(state).assetPreferences;
export const selectBalanceStatus = (state: RootState) => selectAssetsControllerState(state).balanceStatus;
