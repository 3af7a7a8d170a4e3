/** The client of the aggregator that compares providers for buying and selling crypto. */

export {
  AnalyticsApi,
  AnalyticsApiFactory,
  AnalyticsApiFp,
  AnalyticsApiParamCreator,
  BaseAPI,
  type CallOptions,
  type Configuration,
  CurrenciesApi,
  CurrenciesApiFactory,
  CurrenciesApiFp,
  CurrenciesApiParamCreator,
  DefaultApi,
  DefaultApiFactory,
  DefaultApiFp,
  DefaultApiParamCreator,
  HealthApi,
  HealthApiFactory,
  HealthApiFp,
  HealthApiParamCreator,
  MetadataApi,
  MetadataApiFactory,
  MetadataApiFp,
  MetadataApiParamCreator,
  OrdersApi,
  OrdersApiFactory,
  OrdersApiFp,
  OrdersApiParamCreator,
  RegionsApi,
  RegionsApiFactory,
  RegionsApiFp,
  RegionsApiParamCreator,
  ReportsApi,
  ReportsApiFactory,
  ReportsApiFp,
  ReportsApiParamCreator,
} from './api';
export { BuyAction, type WidgetInformation } from './BuyAction';
export { CountryCache } from './CountryCache';
export {
  Context,
  Environment,
  LIB_VERSION,
  OrderOrderTypeEnum,
  OrderStatusEnum,
  ProviderAction,
  ProviderBuyFeatureBrowserEnum,
  ProviderBuyFeatureOrderCustomIdEnum,
  ProviderBuyFeatureRedirectionEnum,
  QuoteRequestType,
  QuoteSortBy,
} from './enums';
export { GenericProviderSDK } from './GenericProviderSDK';
export type { HttpClient, HttpRequest, HttpResponse } from './http';
export { Logger } from './Logger';
export { OnRampSdk, type OnRampSdkOptions } from './OnRampSdk';
export { OrderRetrievalError, OrdersService } from './OrdersService';
export { ProviderList } from './ProviderList';
export { RegionsService } from './RegionsService';
export type * from './types';
