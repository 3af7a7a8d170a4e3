/**
 * The paths of all services. A segment that starts with ":" is a parameter. If two paths match a request, the earlier
 * one counts.
 */
export const API_PATHS = {
  accounts: {
    v2SupportedNetworks: '/v2/supportedNetworks',
    v2ActiveNetworks: '/v2/activeNetworks',
    deFiPositions: '/v1/multiaccount/defi-positions',
    deFiPositionsOfAccount: '/v1/accounts/:address/defi-positions',
    v4Transactions: '/v4/multiaccount/transactions',
    v5Balances: '/v5/multiaccount/balances',
    v6Balances: '/v6/multiaccount/balances',
  },
  prices: {
    v1SupportedNetworks: '/v1/supportedNetworks',
    v2SupportedNetworks: '/v2/supportedNetworks',
    v1ExchangeRates: '/v1/exchange-rates',
    v1FiatExchangeRates: '/v1/exchange-rates/fiat',
    v1CryptoExchangeRates: '/v1/exchange-rates/crypto',
    v1SpotPricesByCoinIds: '/v1/spot-prices',
    v1SpotPriceByCoinId: '/v1/spot-prices/:coinId',
    v1TokenPrices: '/v1/chains/:chainId/spot-prices',
    v1TokenPrice: '/v1/chains/:chainId/spot-prices/:address',
    v2SpotPrices: '/v2/chains/:chainId/spot-prices',
    v3SpotPrices: '/v3/spot-prices',
    v1HistoricalByCoinId: '/v1/historical-prices/:coinId',
    v1HistoricalByTokenAddresses: '/v1/chains/:chainId/historical-prices',
    v1Historical: '/v1/chains/:chainId/historical-prices/:address',
    v3Historical: '/v3/historical-prices/:chainId/:asset',
    v3Candles: '/v3/candles/:chainId/:asset',
    v1GraphByCoinId: '/v1/historical-prices-graph/:coinId',
    v1GraphByTokenAddress: '/v1/chains/:chainId/historical-prices-graph/:address',
  },
  token: {
    networks: '/networks',
    networkByChainId: '/networks/:chainId',
    search: '/tokens/search',
    tokenList: '/tokens/:chainId',
    v1Metadata: '/token/:chainId',
    tokenDescription: '/token/:chainId/description',
    v3Assets: '/v3/assets',
    v3Trending: '/v3/tokens/trending',
    v3TopGainers: '/v3/tokens/top-gainers',
    v3Popular: '/v3/tokens/popular',
    topAssets: '/topAssets/:chainId',
    v1SuggestedOccurrenceFloors: '/v1/suggestedOccurrenceFloors',
  },
} as const;

/** Fills in the parameters in order. Values are encoded, so that none can change the path. */
export function fillPath(path: string, values: readonly (string | number)[]): string {
  let index = 0;
  return path.replace(/:\w+/g, () => {
    const value = String(values[index++]);
    if (/^\.+$/.test(value)) throw new Error('A step of a path cannot consist of dots');
    return encodeURIComponent(value).replaceAll('%3A', ':');
  });
}
