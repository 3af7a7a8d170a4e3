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
  /** Also look on the nodes for listed tokens that the accounts are not known to hold. */
  withDetection?: boolean;
};
export type AssetQueryOptions = Pick<GetAssetsOptions, 'chainIds' | 'assetTypes' | 'forceUpdate'>;

export type DataRequest = GetAssetsOptions & {
  accountsWithSupportedChains: { account: InternalAccount; supportedChains: CaipChainId[] }[];
  chainIds: CaipChainId[];
  /** Between the polls of a subscription, in milliseconds. */
  updateInterval?: number;
  customAssetsOnly?: boolean;
  /** Rises with the time at which reads leave. */
  readNumber?: number;
};

/** What a data source delivers. */
export type DataResponse = {
  assetsBalance?: Record<AccountId, Record<CaipAssetType, AssetBalance>>;
  assetsInfo?: Record<CaipAssetType, AssetInfo>;
  assetsPrice?: Record<CaipAssetType, AssetPrice>;
  detectedAssets?: Record<AccountId, CaipAssetType[]>;
  /** The prices service says that it has no price for these. */
  unpricedAssets?: CaipAssetType[];
  /** Their prices were asked for and did not come. */
  unreadPrices?: CaipAssetType[];
  /** The same for the amounts of single tokens. */
  unreadBalances?: Record<AccountId, CaipAssetType[]>;
  /** By chain. */
  errors?: Record<string, string>;
  updateMode?: 'merge';
  /** The balances are complete for the chains that they name. */
  replaceCoveredChainBalances?: true;
  /** The same by account for single chains, also for one on which nothing was found. */
  completeChains?: Record<AccountId, CaipChainId[]>;
};

export type BridgeExchangeRates = {
  currentCurrency: string;
  currencyRates: Record<string, { conversionRate: number | null; usdConversionRate: number | null }>;
  marketData: Record<Hex, Record<Hex, { price: number; currency?: string }>>;
  conversionRates: Record<CaipAssetType, { rate: string; conversionTime: number }>;
};

/** Balances and prices by address and hex chain id; balances are hex texts in minimal units. */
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
