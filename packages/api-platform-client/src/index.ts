// The client of the accounts, prices and token services. `get…QueryOptions` describes a query for any cache; `fetch…`
// asks through the client's own.

/** Balances and payments of accounts. */
export * from './AccountsApiClient';
export type * from './accountSchemas';
/** Makes the client with its three groups. */
export * from './createApiPlatformClient';
/** Prices, exchange rates and their histories. */
export * from './PricesApiClient';
/** The paths of all three services; their stand-ins answer the same table. */
export * from './paths';
export type * from './priceSchemas';
/** How long answers stay fresh and kept, and what a caller may set. */
export * from './queryOptions';
/** Token lists, metadata and search. */
export * from './TokenApiClient';
export { cleanLabel, DecimalsSchema, isValidDecimals, type TokenAsset, type TokenMetadata } from './tokenSchemas';
