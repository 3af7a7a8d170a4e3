import type { CaipAssetType, Hex } from '@nembra/primitives';

// The states of the per-purpose controllers: other views of `AssetsControllerState`, by hex chain id and address, with
// balances as hex texts in minimal units.

export type AccountInformation = { balance: Hex; stakedBalance?: Hex };

export type AccountTrackerControllerState = {
  /** By chain, then by checksummed account address. */
  accountsByChainId: Record<Hex, Record<string, AccountInformation>>;
};

export type Token = { address: Hex; symbol: string; decimals: number; name?: string; image?: string };

export type TokensControllerState = {
  /** By chain, then by the account's address in the form of its record. */
  allTokens: Record<Hex, Record<string, Token[]>>;
  allIgnoredTokens: Record<Hex, Record<string, Hex[]>>;
};

export type TokenBalancesControllerState = {
  /**
   * By the account's address in the form of its record, then by chain, then by checksummed token address. The native
   * coin has the zero address.
   */
  tokenBalances: Record<string, Record<Hex, Record<Hex, Hex>>>;
};

/** The market data of an asset, without its price. */
export type MarketFigures = {
  id?: string;
  marketCap?: number;
  allTimeHigh?: number;
  allTimeLow?: number;
  totalVolume?: number;
  high1d?: number;
  low1d?: number;
  circulatingSupply?: number;
  dilutedMarketCap?: number;
  marketCapPercentChange1d?: number;
  priceChange1d?: number;
  pricePercentChange1h?: number;
  pricePercentChange1d?: number;
  pricePercentChange7d?: number;
  pricePercentChange14d?: number;
  pricePercentChange30d?: number;
  pricePercentChange200d?: number;
  pricePercentChange1y?: number;
};

/** Money figures are in units of `currency`, the chain's native coin. */
export type MarketDataDetails = MarketFigures & {
  price: number;
  currency: string;
  chainId: Hex;
  tokenAddress: Hex;
  assetId: CaipAssetType;
};

export type TokenRatesControllerState = {
  /**
   * By chain, then by checksummed token address. The native coin has the address that `getNativeTokenAddress`
   * returns.
   */
  marketData: Record<Hex, Record<Hex, MarketDataDetails>>;
};

export type CurrencyRate = {
  /** In seconds since the epoch. */
  conversionDate: number | null;
  conversionRate: number | null;
  usdConversionRate: number | null;
};

export type CurrencyRateControllerState = {
  currentCurrency: string;
  /** By the ticker of a native coin. */
  currencyRates: Record<string, CurrencyRate>;
};
