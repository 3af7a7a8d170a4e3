import { unknown } from 'valibot';
import { BaseApiClient, sorted } from './BaseApiClient';
import { CandlesSchema, MarketDataSchema, PriceHistorySchema, SpotPricesSchema } from './priceSchemas';
import { type FetchOptions, GC_TIMES, STALE_TIMES } from './queryOptions';

export type SpotPriceOptions = { currency?: string; includeMarketData?: boolean };
export type V3SpotPriceOptions = SpotPriceOptions & { cacheOnly?: boolean };
/** `timePeriod` is a number and a unit, such as "7d"; `from` and `to` are times in milliseconds. */
export type HistoryOptions = { currency?: string; timePeriod?: string; from?: number; to?: number };
export type GraphOptions = { currency?: string; includeOHLC?: boolean };

const PRICES = { staleTime: STALE_TIMES.PRICES, gcTime: GC_TIMES.DEFAULT };
const SPOT_PRICES = { ...PRICES, schema: SpotPricesSchema };
const HISTORY = { ...PRICES, schema: PriceHistorySchema };
// These answers have no reader yet. Write a schema with the first one.
const NETWORKS = { staleTime: STALE_TIMES.SUPPORTED_NETWORKS, gcTime: GC_TIMES.EXTENDED, schema: unknown() };
const RATES = { staleTime: STALE_TIMES.EXCHANGE_RATES, gcTime: GC_TIMES.DEFAULT, schema: unknown() };

/** The price service. EVM chains are given by their hex ids. */
export class PricesApiClient extends BaseApiClient<'prices'> {
  getPriceV1SupportedNetworksQueryOptions(options?: FetchOptions) {
    return this.describe('v1SupportedNetworks', NETWORKS, options);
  }

  getPriceV2SupportedNetworksQueryOptions(options?: FetchOptions) {
    return this.describe('v2SupportedNetworks', NETWORKS, options);
  }

  getV1ExchangeRatesQueryOptions(baseCurrency: string, options?: FetchOptions) {
    const query = { ...RATES, key: [baseCurrency], params: { baseCurrency }, knownAnswer: !baseCurrency && {} };
    return this.describe('v1ExchangeRates', query, options);
  }

  getV1FiatExchangeRatesQueryOptions(options?: FetchOptions) {
    return this.describe('v1FiatExchangeRates', RATES, options);
  }

  getV1CryptoExchangeRatesQueryOptions(options?: FetchOptions) {
    return this.describe('v1CryptoExchangeRates', RATES, options);
  }

  getV1SpotPricesByCoinIdsQueryOptions(coinIds: readonly string[], options?: FetchOptions) {
    const query = { key: [{ coinIds: sorted(coinIds) }], params: { coinIds }, knownAnswer: coinIds.length === 0 && {} };
    return this.describe('v1SpotPricesByCoinIds', { ...SPOT_PRICES, ...query }, options);
  }

  getV1SpotPriceByCoinIdQueryOptions(coinId: string, vsCurrency = 'usd', options?: FetchOptions) {
    const query = {
      key: [coinId, vsCurrency],
      pathValues: [coinId],
      params: { vsCurrency },
      knownAnswer: !coinId && { id: '', price: 0 },
    };
    return this.describe('v1SpotPriceByCoinId', { ...PRICES, ...query, schema: MarketDataSchema }, options);
  }

  getV1TokenPricesQueryOptions(
    chainId: string,
    tokenAddresses: readonly string[],
    priceOptions: SpotPriceOptions = {},
    options?: FetchOptions,
  ) {
    return this.describe('v1TokenPrices', toTokenPricesQuery(chainId, tokenAddresses, priceOptions), options);
  }

  getV1TokenPriceQueryOptions(chainId: string, tokenAddress: string, vsCurrency = 'usd', options?: FetchOptions) {
    const query = {
      key: [chainId, tokenAddress, vsCurrency],
      pathValues: [Number(chainId), tokenAddress],
      params: { vsCurrency },
    };
    return this.describe('v1TokenPrice', { ...PRICES, ...query, schema: MarketDataSchema }, options);
  }

  getV2SpotPricesQueryOptions(
    chainId: string,
    tokenAddresses: readonly string[],
    { currency, includeMarketData = true }: SpotPriceOptions = {},
    options?: FetchOptions,
  ) {
    const query = toTokenPricesQuery(chainId, tokenAddresses, { currency, includeMarketData });
    return this.describe('v2SpotPrices', query, options);
  }

  getV3SpotPricesQueryOptions(
    assetIds: readonly string[],
    { currency = 'usd', includeMarketData = true, cacheOnly = false }: V3SpotPriceOptions = {},
    options?: FetchOptions,
  ) {
    const query = {
      key: [{ assetIds: sorted(assetIds), currency, includeMarketData, cacheOnly }],
      params: { assetIds, vsCurrency: currency, includeMarketData, cacheOnly },
      knownAnswer: assetIds.length === 0 && {},
    };
    return this.describe('v3SpotPrices', { ...SPOT_PRICES, ...query }, options);
  }

  fetchV3SpotPrices(assetIds: readonly string[], priceOptions?: V3SpotPriceOptions, options?: FetchOptions) {
    return this.queryClient.fetchQuery(this.getV3SpotPricesQueryOptions(assetIds, priceOptions, options));
  }

  /** Marks all prices as outdated, so that the next read asks the service. */
  invalidatePrices(): void {
    void this.queryClient.invalidateQueries({ queryKey: ['prices'], refetchType: 'none' });
  }

  getV1HistoricalPricesByCoinIdQueryOptions(coinId: string, history: HistoryOptions = {}, options?: FetchOptions) {
    const query = { key: [coinId, history], pathValues: [coinId], params: toHistoryParams(history) };
    return this.describe('v1HistoricalByCoinId', { ...HISTORY, ...query }, options);
  }

  getV1HistoricalPricesByTokenAddressesQueryOptions(
    chainId: string,
    tokenAddresses: readonly string[],
    history: HistoryOptions = {},
    options?: FetchOptions,
  ) {
    const query = {
      key: [{ chainId, tokenAddresses: sorted(tokenAddresses), options: history }],
      pathValues: [Number(chainId)],
      params: { tokenAddresses, ...toHistoryParams(history) },
    };
    return this.describe('v1HistoricalByTokenAddresses', { ...PRICES, ...query, schema: unknown() }, options);
  }

  getV1HistoricalPricesQueryOptions(
    chainId: string,
    tokenAddress: string,
    { currency = 'usd', timeRange = '7d' }: { currency?: string; timeRange?: string } = {},
    options?: FetchOptions,
  ) {
    const query = {
      key: [chainId, tokenAddress, currency, timeRange],
      pathValues: [Number(chainId), tokenAddress],
      params: { vsCurrency: currency, timePeriod: timeRange },
    };
    return this.describe('v1Historical', { ...HISTORY, ...query }, options);
  }

  /** Takes both parts of an asset id, such as "eip155:1" and "slip44:60". */
  getV3HistoricalPricesQueryOptions(
    chainId: string,
    asset: string,
    history: HistoryOptions & { interval?: string } = {},
    options?: FetchOptions,
  ) {
    const query = {
      key: [chainId, asset, history],
      pathValues: [chainId, asset],
      params: { ...toHistoryParams(history), interval: history.interval },
    };
    return this.describe('v3Historical', { ...HISTORY, ...query }, options);
  }

  /** Takes both parts of an asset id. The oldest candle comes first. */
  getV3CandlesQueryOptions(
    chainId: string,
    asset: string,
    { currency, interval }: { currency: string; interval: string },
    options?: FetchOptions,
  ) {
    const query = {
      key: [chainId, asset, { currency, interval }],
      pathValues: [chainId, asset],
      params: { vsCurrency: currency, interval },
    };
    return this.describe('v3Candles', { ...HISTORY, ...query, schema: CandlesSchema }, options);
  }

  getV1HistoricalPriceGraphByCoinIdQueryOptions(
    coinId: string,
    { currency = 'usd', includeOHLC = false }: GraphOptions = {},
    options?: FetchOptions,
  ) {
    const query = {
      key: [coinId, currency, includeOHLC],
      pathValues: [coinId],
      params: { vsCurrency: currency, includeOHLC },
    };
    return this.describe('v1GraphByCoinId', { ...PRICES, ...query, schema: unknown() }, options);
  }

  getV1HistoricalPriceGraphByTokenAddressQueryOptions(
    chainId: string,
    tokenAddress: string,
    { currency = 'usd', includeOHLC = false }: GraphOptions = {},
    options?: FetchOptions,
  ) {
    const query = {
      key: [chainId, tokenAddress, currency, includeOHLC],
      pathValues: [Number(chainId), tokenAddress],
      params: { vsCurrency: currency, includeOHLC },
    };
    return this.describe('v1GraphByTokenAddress', { ...PRICES, ...query, schema: unknown() }, options);
  }
}

function toTokenPricesQuery(
  chainId: string,
  tokenAddresses: readonly string[],
  { currency = 'usd', includeMarketData }: SpotPriceOptions,
) {
  return {
    ...SPOT_PRICES,
    key: [{ chainId, tokenAddresses: sorted(tokenAddresses), currency, includeMarketData }],
    pathValues: [Number(chainId)],
    params: { tokenAddresses, vsCurrency: currency, includeMarketData },
    knownAnswer: (!chainId || tokenAddresses.length === 0) && {},
  };
}

function toHistoryParams({ currency, timePeriod, from, to }: HistoryOptions) {
  return { vsCurrency: currency, timePeriod, from, to };
}
