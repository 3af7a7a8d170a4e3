import type { Operation } from './buildRequest';
import { createApiGroup } from './createApiGroup';

export type { CallOptions, Configuration } from './buildRequest';
export { BaseAPI } from './createApiGroup';

const get = <const Parameters extends readonly string[]>(
  path: string,
  ...parameters: Parameters
): Operation<Parameters> => ({ method: 'GET', path, parameters });
const post = <const Parameters extends readonly string[]>(
  path: string,
  ...parameters: Parameters
): Operation<Parameters> => ({ method: 'POST', path, parameters });
const withKey = <const Parameters extends readonly string[]>(
  path: string,
  ...parameters: Parameters
): Operation<Parameters> => ({ method: 'GET', path, parameters, sendsApiKey: true });

export const {
  ParamCreator: AnalyticsApiParamCreator,
  Fp: AnalyticsApiFp,
  Factory: AnalyticsApiFactory,
  Api: AnalyticsApi,
} = createApiGroup({
  analyticsControllerGetCountryReport: withKey('/analytics/countrylist'),
  analyticsControllerGetCryptoReport: withKey('/analytics/currencies/cryptolist'),
  analyticsControllerGetFiatReport: withKey('/analytics/currencies/fiatlist'),
  analyticsControllerGetNetworkReport: withKey('/analytics/currencies/networklist'),
  analyticsControllerGetPartnerPurchases: withKey(
    '/analytics/providers/{providerCode}/orders',
    'start*',
    'end*',
    'providerCode*',
    'skip',
    'limit',
  ),
  analyticsControllerGetPaymentReport: withKey('/analytics/currencies/paymentlist'),
  analyticsControllerGetProviderReport: withKey('/analytics/providerlist'),
  analyticsControllerGetSupportedCountriesByProvider: withKey('/analytics/countries'),
  analyticsControllerGetSupportedCryptoCurrencies: withKey('/analytics/currencies/crypto'),
  analyticsControllerGetSupportedRegionsByProvider: withKey('/analytics/regions'),
});

export const {
  ParamCreator: CurrenciesApiParamCreator,
  Fp: CurrenciesApiFp,
  Factory: CurrenciesApiFactory,
  Api: CurrenciesApi,
} = createApiGroup({
  currenciesControllerGetCryptoRate: get(
    '/currencies/crypto/{chainId}/{cryptoCode}/amount',
    'chainId*',
    'cryptoCode*',
    'fiat*',
    'value',
    'context',
  ),
});

export const {
  ParamCreator: HealthApiParamCreator,
  Fp: HealthApiFp,
  Factory: HealthApiFactory,
  Api: HealthApi,
} = createApiGroup({ healthControllerCheck: get('/health') });

export const {
  ParamCreator: MetadataApiParamCreator,
  Fp: MetadataApiFp,
  Factory: MetadataApiFactory,
  Api: MetadataApi,
} = createApiGroup({ metadataControllerGetMetadata: get('/') });

const QUOTE = ['regionId*', 'paymentMethodId*', 'cryptoCurrencyId*', 'fiatCurrencyId*'] as const;
const ALL_QUOTES = ['regionId*', 'cryptoCurrencyId*', 'fiatCurrencyId*'] as const;
const ADDRESSES = ['walletAddress*', 'redirectUrl*'] as const;
const WIDGET = ['walletAddress*', 'orderId*', 'redirectUrl*'] as const;

export const {
  ParamCreator: OrdersApiParamCreator,
  Fp: OrdersApiFp,
  Factory: OrdersApiFactory,
  Api: OrdersApi,
} = createApiGroup({
  ordersControllerGetAllProviders: get('/providers', 'environment', 'context'),
  ordersControllerGetAllQuotes: get('/providers/all/quote', ...ALL_QUOTES, 'amount*', ...ADDRESSES, 'providers*'),
  ordersControllerGetAllSellQuotes: get('/providers/all/sell-quote', ...ALL_QUOTES, ...ADDRESSES, 'providers*'),
  ordersControllerGetBuyUrl: get(
    '/providers/{providerCode}/buy-widget',
    'providerCode*',
    ...QUOTE,
    'amount*',
    ...WIDGET,
  ),
  ordersControllerGetOrder: get(
    '/providers/{providerCode}/orders/{orderCode}',
    'providerCode*',
    'orderCode*',
    'wallet*',
    'fromRedirection',
    'context',
  ),
  ordersControllerGetOrderIdFromCallback: get('/providers/{providerCode}/callback', 'providerCode*', 'url*', 'context'),
  ordersControllerGetQuote: get('/providers/{providerCode}/quote', 'providerCode*', ...QUOTE, 'amount*', ...ADDRESSES),
  ordersControllerGetRankings: get('/providers/all/rankings'),
  ordersControllerGetRecurringOrders: get(
    '/providers/{providerCode}/orders/{orderCode}/recurring',
    'providerCode*',
    'orderCode*',
    'wallet*',
    'start*',
    'end*',
    'skip*',
    'limit*',
    'context',
  ),
  ordersControllerGetSellOrder: get(
    '/providers/{providerCode}/sell-orders/{orderCode}',
    'providerCode*',
    'orderCode*',
    'wallet*',
    'context',
  ),
  ordersControllerGetSellOrderIdFromCallback: get(
    '/providers/{providerCode}/sell-callback',
    'providerCode*',
    'url*',
    'context',
  ),
  ordersControllerGetSellQuote: get('/providers/{providerCode}/sell-quote', 'providerCode*', ...QUOTE, ...ADDRESSES),
  ordersControllerGetSellUrl: get('/providers/{providerCode}/sell-widget', 'providerCode*', ...QUOTE, ...WIDGET),
  ordersControllerRedirect: get('/providers/{providerCode}/redirect', 'providerCode*', 'context'),
  ordersControllerSubmitApplePayOrder: post('/providers/{providerCode}/order/apple-pay', 'providerCode*'),
});

export const {
  ParamCreator: ReportsApiParamCreator,
  Fp: ReportsApiFp,
  Factory: ReportsApiFactory,
  Api: ReportsApi,
} = createApiGroup({
  reportsControllerGetCountries: withKey('/reports/regions/countries', 'providers*'),
  reportsControllerGetCountry: withKey('/reports/regions/{regionCode}', 'regionCode*', 'providers*'),
  reportsControllerGetCryptoCurrencies: withKey('/reports/currencies/crypto', 'providers*'),
  reportsControllerGetCryptoCurrency: withKey(
    '/reports/currencies/crypto/{cryptoNetwork}/{cryptoAddress}',
    'cryptoNetwork*',
    'cryptoAddress*',
    'providers*',
  ),
  reportsControllerGetFiatCurrencies: withKey('/reports/currencies/fiat', 'providers*'),
  reportsControllerGetFiatCurrency: withKey('/reports/currencies/fiat/{fiatCode}', 'fiatCode*', 'providers*'),
  reportsControllerGetPayment: withKey('/reports/payments/{paymentCode}', 'paymentCode*', 'providers*'),
  reportsControllerGetPayments: withKey('/reports/payments', 'providers*'),
  reportsControllerGetProvider: withKey('/reports/providers/{providerCode}', 'providerCode*', 'providers*'),
  reportsControllerGetProviders: withKey('/reports/providers', 'providers*'),
  reportsControllerGetRegions: withKey('/reports/regions', 'providers*'),
  reportsControllerGetSystem: withKey('/reports/system'),
});

export const {
  ParamCreator: RegionsApiParamCreator,
  Fp: RegionsApiFp,
  Factory: RegionsApiFactory,
  Api: RegionsApi,
} = createApiGroup({
  regionsControllerFakeCallback: get('/regions/fake-callback', 'context'),
  regionsControllerGetCountries: get('/regions/countries', 'context'),
  regionsControllerGetNetworkDetails: get('/regions/networks/details', 'context'),
  regionsControllerGetNetworks: get('/regions/networks', 'context'),
  regionsControllerGetRegion: get('/regions/{regionCode}', 'regionCode*', 'context'),
  regionsControllerGetRegionLight: get(
    '/regions/{regionCode}/light',
    'regionCode*',
    'payment',
    'fiat',
    'crypto',
    'action',
    'context',
  ),
});

export const {
  ParamCreator: DefaultApiParamCreator,
  Fp: DefaultApiFp,
  Factory: DefaultApiFactory,
  Api: DefaultApi,
} = createApiGroup({
  dependencyControllerGetAllDependencies: get('/dependencies'),
  eligibilityControllerGetCardEligibility: get('/eligibility/card'),
  eligibilityControllerGetCardEligibilitySimple: get('/eligibility/card/simple'),
  eligibilityControllerSubmitUniqueLink: post('/eligibility/link'),
  eligibilityControllerValidateUniqueLink: get('/eligibility/link/{link}', 'link*'),
  monitoringControllerGetPrometheusMetrics: get('/metrics'),
});
