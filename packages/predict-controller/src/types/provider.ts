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
