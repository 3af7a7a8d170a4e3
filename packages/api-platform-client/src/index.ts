/** The client of the product's services for accounts, prices and tokens. */

// `get…QueryOptions` describes a query for any cache; `fetch…` asks through the client's own cache.

/** Balances and transactions of accounts. */
export { AccountsApiClient, type TransactionsPageRequest } from './AccountsApiClient';
export type * from './accountSchemas';
/** Creates the client with its three groups of requests: accounts, prices and tokens. */
export {
  type ApiPlatformClient,
  type ApiPlatformClientOptions,
  type ApiUrls,
  createApiPlatformClient,
} from './createApiPlatformClient';
/** Prices, exchange rates and their histories. */
export {
  type GraphOptions,
  type HistoryOptions,
  PricesApiClient,
  type SpotPriceOptions,
  type V3SpotPriceOptions,
} from './PricesApiClient';
/** The paths of all three services. Their stand-in back ends use the same table. */
export { API_PATHS, fillPath } from './paths';
export type * from './priceSchemas';
export { CandleSchema } from './priceSchemas';
/** How long answers stay fresh and cached, and the options of a request. */
export {
  type FetchOptions,
  GC_TIMES,
  getQueryOptionsOverrides,
  type QueryDescription,
  STALE_TIMES,
} from './queryOptions';
/** Token lists, metadata and search. */
export { type IncludeOptions, type MarketLimits, TokenApiClient } from './TokenApiClient';
export {
  type TokenAsset,
  type TokenMetadata,
  type TokenSecurityData,
  TokenSecurityDataSchema,
  type TrendingToken,
} from './tokenSchemas';
export { UNREADABLE_VERDICT } from './unreadableVerdict';
