import type { AccountId } from '@nembra/accounts-controller';
import type { AssetBalance, AssetInfo, AssetPrice } from '@nembra/asset-records';
import type { CaipAssetType, CaipChainId, Hex, InternalAccount } from '@nembra/primitives';

export type * from '@nembra/asset-records';

export type AccountAsset = {
  id: CaipAssetType;
  chainId: CaipChainId;
  balance: AssetBalance;
  metadata: AssetInfo;
  price: AssetPrice;
  fiatValue: number;
};

export type AssetDataType = 'balance' | 'metadata' | 'price';

export type GetAssetsOptions = {
  chainIds?: CaipChainId[];
  assetTypes?: ('fungible' | 'nft')[];
  dataTypes?: AssetDataType[];
  forceUpdate?: boolean;
  updateMode?: 'merge';
  assetsForPriceUpdate?: CaipAssetType[];
  /** Also search the nodes for listed tokens that the accounts are not known to hold. */
  withDetection?: boolean;
};
export type AssetQueryOptions = Pick<GetAssetsOptions, 'chainIds' | 'assetTypes' | 'forceUpdate'>;

export type DataRequest = GetAssetsOptions & {
  accountsWithSupportedChains: { account: InternalAccount; supportedChains: CaipChainId[] }[];
  chainIds: CaipChainId[];
  /** The time between the polls of a subscription, in milliseconds. */
  updateInterval?: number;
  customAssetsOnly?: boolean;
  /** Increases with each read, in the order in which the requests are sent. */
  readNumber?: number;
};

export type DataResponse = {
  assetsBalance?: Record<AccountId, Record<CaipAssetType, AssetBalance>>;
  assetsInfo?: Record<CaipAssetType, AssetInfo>;
  assetsPrice?: Record<CaipAssetType, AssetPrice>;
  detectedAssets?: Record<AccountId, CaipAssetType[]>;
  /** Assets for which the prices service has no price. */
  unpricedAssets?: CaipAssetType[];
  /** Assets whose prices could not be loaded. */
  unreadPrices?: CaipAssetType[];
  /** Single assets whose balances could not be loaded. */
  unreadBalances?: Record<AccountId, CaipAssetType[]>;
  /** Error messages by chain. */
  errors?: Record<string, string>;
  updateMode?: 'merge';
  /** The balances are complete for every chain that occurs in them. */
  replaceCoveredChainBalances?: true;
  /** By account: the chains whose balances are complete, even if nothing was found there. */
  completeChains?: Record<AccountId, CaipChainId[]>;
};

export type BridgeExchangeRates = {
  currentCurrency: string;
  currencyRates: Record<string, { conversionRate: number | null; usdConversionRate: number | null }>;
  marketData: Record<Hex, Record<Hex, { price: number; currency?: string }>>;
  conversionRates: Record<CaipAssetType, { rate: string; conversionTime: number }>;
};

/** Balances and prices by hex chain id and address; balances are hex strings in smallest units. */
export type TransactionPayAssets = {
  tokenBalances: Record<Hex, Record<Hex, Record<Hex, Hex>>>;
  accountsByChainId: Record<Hex, Record<Hex, { balance: Hex }>>;
  allTokens: Record<Hex, Record<Hex, { address: Hex; decimals: number; symbol: string }[]>>;
  /** Prices in units of the chain's native coin. */
  marketData: Record<Hex, Record<Hex, { price: number }>>;
  currencyRates: Record<string, { conversionRate: number | null; usdConversionRate: number | null }>;
};

export type CustomAssetInfo = Omit<AssetInfo, 'type' | 'image'> & { iconUrl?: string };

export type NativeAssetMap = Record<CaipChainId, CaipAssetType>;
