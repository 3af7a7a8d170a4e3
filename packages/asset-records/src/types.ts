import type { AccountId } from '@nembra/accounts-controller';
import type { CaipAssetType, CaipChainId } from '@nembra/primitives';
import type { MarketFigures } from './shellTypes';

export type AssetBalance = {
  /** In whole units of the asset, as plain decimal text. */
  amount: string;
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
  /** Of one whole unit, in the selected currency. */
  price: number;
  lastUpdated: number;
  /** The currency that the price was asked in. The state holds no price in another than the selected one. */
  currency?: string;
  usdPrice?: number;
  assetPriceType?: 'fungible';
};

export type AssetPreference = { hidden?: boolean };

/** stale: the last read failed, and the amounts are those of an earlier one. */
export type BalanceStatus = 'fresh' | 'stale';

export type AssetsControllerState = {
  assetsBalance: Record<AccountId, Record<CaipAssetType, AssetBalance>>;
  assetsInfo: Record<CaipAssetType, AssetInfo>;
  assetsPrice: Record<CaipAssetType, AssetPrice>;
  customAssets: Record<AccountId, CaipAssetType[]>;
  assetPreferences: Record<CaipAssetType, AssetPreference>;
  selectedCurrency: string;
  /** How the last read of each account on each chain went. No entry: not read since the app started. */
  balanceStatus: Record<AccountId, Record<CaipChainId, BalanceStatus>>;
  /** Single tokens whose amounts could not be read again, whatever is said of their chain. */
  staleBalances: Record<AccountId, CaipAssetType[]>;
  /** Assets whose price could not be fetched the last time: it is an earlier one, or there is none. */
  stalePrices: CaipAssetType[];
};
