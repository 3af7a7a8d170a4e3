import type { AccountId } from '@nembra/accounts-controller';
import type { CaipAssetType, CaipChainId } from '@nembra/primitives';
import type { MarketFigures } from './shellTypes';

export type AssetBalance = {
  /** In whole units of the asset, as plain decimal text. */
  amount: string;
  /** What has left a stake but was not claimed yet. Only totals count it. */
  leaving?: string;
};

export type AssetInfo = {
  type: 'native' | 'erc20' | 'spl';
  symbol: string;
  name: string;
  decimals: number;
  image?: string;
  aggregators?: string[];
  occurrences?: number;
};

export type AssetPrice = MarketFigures & {
  /** The price of one whole unit, in the selected currency. */
  price: number;
  lastUpdated: number;
  /** The currency of the price. The state holds only prices in the selected currency. */
  currency?: string;
  usdPrice?: number;
  assetPriceType?: 'fungible';
};

export type AssetPreference = { hidden?: boolean };

/** `stale` means that the last read failed and the amounts are from an earlier one. */
export type BalanceStatus = 'fresh' | 'stale';

export type AssetsControllerState = {
  assetsBalance: Record<AccountId, Record<CaipAssetType, AssetBalance>>;
  assetsInfo: Record<CaipAssetType, AssetInfo>;
  assetsPrice: Record<CaipAssetType, AssetPrice>;
  customAssets: Record<AccountId, CaipAssetType[]>;
  assetPreferences: Record<CaipAssetType, AssetPreference>;
  selectedCurrency: string;
  /**
   * The result of the last read of each account on each chain. Without an entry, it has not been read since the app
   * started.
   */
  balanceStatus: Record<AccountId, Record<CaipChainId, BalanceStatus>>;
  /** Single tokens whose last read failed, regardless of the status of their chain. */
  staleBalances: Record<AccountId, CaipAssetType[]>;
  /** Assets whose last price request failed: they have an earlier price or none. */
  stalePrices: CaipAssetType[];
};
