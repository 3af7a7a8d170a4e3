import type { Hex } from '@nembra/primitives';
import type {
  PredictAccountState,
  PredictActivityRecord,
  PredictPositionRecord,
  PredictUnrealizedPnL,
} from './account';
import type {
  FilterOptionsParams,
  GetMarketsParams,
  ListMarketsParams,
  MarketPage,
  MarketSearchResult,
  MarketSeriesParams,
  PredictFilterOption,
  PredictMarketRecord,
  SearchMarketsParams,
} from './market';
import type {
  CryptoPriceParams,
  CryptoTargetPriceParams,
  PredictPricePoint,
  PriceHistoryParams,
  PriceQuery,
  PricesAnswer,
} from './prices';

/** What can be read of a venue without an account. Nothing here asks for a signature. */
export type PredictMarketProvider = {
  readonly providerId: string;
  readonly chainId: number;
  getMarketDetails(params: { marketId: string }): Promise<PredictMarketRecord>;
  /** Those that can be read, in the order of the ids. */
  getMarketsByIds(marketIds: string[]): Promise<PredictMarketRecord[]>;
  getMarkets(params: GetMarketsParams): Promise<MarketPage>;
  listMarkets(params: ListMarketsParams): Promise<MarketPage>;
  listFilterOptions(params: FilterOptionsParams): Promise<PredictFilterOption[]>;
  searchMarkets(params: SearchMarketsParams): Promise<MarketSearchResult>;
  getMarketSeries(params: MarketSeriesParams): Promise<PredictMarketRecord[]>;
  getCarouselMarkets(): Promise<PredictMarketRecord[]>;
  getPriceHistory(params: PriceHistoryParams): Promise<PredictPricePoint[]>;
  getCryptoTargetPrice(params: CryptoTargetPriceParams): Promise<number | null>;
  getCryptoPriceHistory(params: CryptoPriceParams): Promise<PredictPricePoint[]>;
  getPrices(params: { queries: PriceQuery[] }): Promise<PricesAnswer>;
};

export type GetPositionsParams = {
  /** The owner's, here and below: the venue knows them by their trading wallet. */
  address: Hex;
  limit?: number;
  offset?: number;
  claimable?: boolean;
  marketId?: string;
  outcomeId?: string;
};
export type GetActivityParams = { address: Hex; limit?: number; offset?: number };
/** `isUnknown` where the check itself has failed, which says nothing about the region. */
export type PredictEligibilityAnswer = { isEligible: boolean; country?: string; isUnknown?: boolean };

/** What a venue knows of an owner. Nothing here asks for a signature. */
export type PredictAccountProvider = {
  getAccountState(params: { ownerAddress: Hex }): Promise<PredictAccountState>;
  invalidateAccountState(ownerAddress: string): void;
  getPositions(params: GetPositionsParams): Promise<PredictPositionRecord[]>;
  getActivity(params: GetActivityParams): Promise<PredictActivityRecord[]>;
  getUnrealizedPnL(params: { address: Hex }): Promise<PredictUnrealizedPnL | undefined>;
  /** In dollars. */
  getBalance(params: { address: Hex }): Promise<number>;
  isEligible(): Promise<PredictEligibilityAnswer>;
};
