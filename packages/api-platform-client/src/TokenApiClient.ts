import { usableEntries } from '@nembra/primitives';
import { object, string, unknown } from 'valibot';
import { BaseApiClient, sorted } from './BaseApiClient';
import { type FetchOptions, GC_TIMES, STALE_TIMES } from './queryOptions';
import { TokenAssetSchema, TokenMetadataSchema, TrendingTokenSchema } from './tokenSchemas';

const INCLUDE_FLAGS = [
  'includeTokenFees',
  'includeAssetType',
  'includeAggregators',
  'includeERC20Permit',
  'includeOccurrences',
  'includeStorage',
  'includeIconUrl',
  'includeAddress',
  'includeName',
] as const;
/** Always requests these fields: without them a listed token would look unlisted. */
const LISTING = { includeAggregators: true, includeOccurrences: true };
const MARKET_LIMITS = ['minLiquidity', 'minVolume24hUsd', 'maxVolume24hUsd', 'minMarketCap', 'maxMarketCap'] as const;

export type IncludeOptions = Partial<Record<(typeof INCLUDE_FLAGS)[number], boolean>>;
export type MarketLimits = Partial<Record<(typeof MARKET_LIMITS)[number], number>>;

type ChainId = string | number;

const METADATA = { staleTime: STALE_TIMES.TOKEN_METADATA, gcTime: GC_TIMES.EXTENDED };
// These answers have no reader yet. Write a schema with the first one.
const NETWORKS = { staleTime: STALE_TIMES.SUPPORTED_NETWORKS, gcTime: GC_TIMES.EXTENDED, schema: unknown() };
const TRENDING = { staleTime: STALE_TIMES.TRENDING, gcTime: GC_TIMES.SHORT, schema: unknown() };

/** The token service. A single chain is given by its decimal id, lists of chains by CAIP-2 ids. */
export class TokenApiClient extends BaseApiClient<'token'> {
  getNetworksQueryOptions(options?: FetchOptions) {
    return this.describe('networks', NETWORKS, options);
  }

  getNetworkByChainIdQueryOptions(chainId: ChainId, options?: FetchOptions) {
    return this.describe('networkByChainId', { ...NETWORKS, key: [chainId], pathValues: [chainId] }, options);
  }

  getTokenListQueryOptions(chainId: ChainId, include: IncludeOptions = {}, options?: FetchOptions) {
    const query = {
      key: [{ chainId, options: include }],
      pathValues: [chainId],
      params: pick(include, INCLUDE_FLAGS),
      schema: usableEntries(TokenMetadataSchema),
      staleTime: STALE_TIMES.TOKEN_LIST,
      gcTime: GC_TIMES.EXTENDED,
    };
    return this.describe('tokenList', query, options);
  }

  fetchTokenList(chainId: ChainId, include?: IncludeOptions, options?: FetchOptions) {
    return this.queryClient.fetchQuery(this.getTokenListQueryOptions(chainId, include, options));
  }

  getV1TokenMetadataQueryOptions(
    chainId: ChainId,
    address: string,
    include: IncludeOptions = {},
    options?: FetchOptions,
  ) {
    const query = {
      key: [{ chainId, tokenAddress: address, options: include }],
      pathValues: [chainId],
      params: { address, ...pick(include, INCLUDE_FLAGS) },
    };
    return this.describe('v1Metadata', { ...METADATA, ...query, schema: TokenMetadataSchema }, options);
  }

  fetchV1TokenMetadata(chainId: ChainId, address: string, include?: IncludeOptions, options?: FetchOptions) {
    return this.queryClient.fetchQuery(this.getV1TokenMetadataQueryOptions(chainId, address, include, options));
  }

  getTokenDescriptionQueryOptions(chainId: ChainId, address: string, options?: FetchOptions) {
    const query = { key: [chainId, address], pathValues: [chainId], params: { address } };
    return this.describe(
      'tokenDescription',
      { ...METADATA, ...query, schema: object({ description: string() }) },
      options,
    );
  }

  /** Metadata of the given tokens; unknown ones are missing. */
  getV3AssetsQueryOptions(
    assetIds: readonly string[],
    options?: FetchOptions,
    include: { includeTokenSecurityData?: boolean } = {},
  ) {
    const query = {
      key: [{ assetIds: sorted(assetIds), ...include }],
      params: { assetIds, ...LISTING, ...include },
      knownAnswer: assetIds.length === 0 && [],
    };
    return this.describe('v3Assets', { ...METADATA, ...query, schema: usableEntries(TokenAssetSchema) }, options);
  }

  fetchV3Assets(assetIds: readonly string[], options?: FetchOptions) {
    return this.queryClient.fetchQuery(this.getV3AssetsQueryOptions(assetIds, options));
  }

  /** Searches tokens by part of their name or symbol, or by address. */
  getSearchTokensQueryOptions(chainIds: readonly string[], text: string, options?: FetchOptions) {
    const query = {
      key: [{ chainIds: sorted(chainIds), query: text }],
      params: { chainIds, query: text },
      schema: usableEntries(TokenAssetSchema),
      knownAnswer: (chainIds.length === 0 || !text) && [],
    };
    return this.describe('search', { ...TRENDING, ...query }, options);
  }

  getV3TrendingTokensQueryOptions(
    chainIds: readonly string[],
    filter: MarketLimits & { sortBy?: string; includeTokenSecurityData?: boolean } = {},
    options?: FetchOptions,
  ) {
    const params = { chainIds, sort: filter.sortBy, ...pick(filter, [...MARKET_LIMITS, 'includeTokenSecurityData']) };
    const query = { key: toRankingKey(chainIds, filter), params, schema: usableEntries(TrendingTokenSchema) };
    return this.describe('v3Trending', { ...TRENDING, ...query }, options);
  }

  getV3TopGainersQueryOptions(
    chainIds: readonly string[],
    filter: MarketLimits & { sort?: string; blockRegion?: string } = {},
    options?: FetchOptions,
  ) {
    const params = { chainIds, ...pick(filter, ['sort', 'blockRegion', ...MARKET_LIMITS]) };
    return this.describe('v3TopGainers', { ...TRENDING, key: toRankingKey(chainIds, filter), params }, options);
  }

  getV3PopularTokensQueryOptions(
    chainIds: readonly string[],
    filter: MarketLimits & { blockRegion?: string } = {},
    options?: FetchOptions,
  ) {
    const params = { chainIds, ...pick(filter, ['blockRegion', ...MARKET_LIMITS]) };
    return this.describe('v3Popular', { ...TRENDING, key: toRankingKey(chainIds, filter), params }, options);
  }

  getTopAssetsQueryOptions(chainId: ChainId, options?: FetchOptions) {
    return this.describe('topAssets', { ...TRENDING, key: [chainId], pathValues: [chainId] }, options);
  }

  getV1SuggestedOccurrenceFloorsQueryOptions(options?: FetchOptions) {
    return this.describe('v1SuggestedOccurrenceFloors', NETWORKS, options);
  }
}

function toRankingKey(chainIds: readonly string[], options: object): unknown[] {
  return [{ chainIds: sorted(chainIds), options }];
}

function pick<Options, Name extends keyof Options>(options: Options, names: readonly Name[]) {
  return Object.fromEntries(names.map((name) => [name, options[name]])) as Pick<Options, Name>;
}
