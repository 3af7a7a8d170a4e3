// String constants instead of enums: code that only compares values needs just the types, and does not load the
// package.

export const LIB_VERSION = '2.1.12';

export const Environment = {
  Development: 'development',
  Staging: 'staging',
  Production: 'production',
} as const;
export type Environment = (typeof Environment)[keyof typeof Environment];

/** The type of client that sends the request. */
export const Context = {
  Browser: 'browser',
  Extension: 'extension',
  Mobile: 'mobile',
  MobileAndroid: 'mobile-android',
  MobileIOS: 'mobile-ios',
  Payroll: 'payroll',
} as const;
export type Context = (typeof Context)[keyof typeof Context];

export const QuoteRequestType = {
  individual: 'individual',
  batch: 'batch',
} as const;
export type QuoteRequestType = (typeof QuoteRequestType)[keyof typeof QuoteRequestType];

export const QuoteSortBy = {
  none: '0',
  reliability: '1',
  price: '2',
} as const;
export type QuoteSortBy = (typeof QuoteSortBy)[keyof typeof QuoteSortBy];

export const ProviderAction = {
  buy: 'buy',
  sell: 'sell',
} as const;
export type ProviderAction = (typeof ProviderAction)[keyof typeof ProviderAction];

export const OrderOrderTypeEnum = {
  Buy: 'BUY',
  Sell: 'SELL',
} as const;
export type OrderOrderTypeEnum = (typeof OrderOrderTypeEnum)[keyof typeof OrderOrderTypeEnum];

export const OrderStatusEnum = {
  Unknown: 'UNKNOWN',
  /** Not paid yet; for a sale, the crypto has not arrived yet. */
  Created: 'CREATED',
  Pending: 'PENDING',
  Failed: 'FAILED',
  Completed: 'COMPLETED',
  Cancelled: 'CANCELLED',
  /** The order was not paid in time. */
  IdExpired: 'ID_EXPIRED',
} as const;
export type OrderStatusEnum = (typeof OrderStatusEnum)[keyof typeof OrderStatusEnum];

/** The format of order ids, for providers that let the app choose them. */
export const ProviderBuyFeatureOrderCustomIdEnum = {
  Guid: 'GUID',
  Digits10: 'DIGITS_10',
  Alpha64: 'ALPHA_64',
} as const;
export type ProviderBuyFeatureOrderCustomIdEnum =
  (typeof ProviderBuyFeatureOrderCustomIdEnum)[keyof typeof ProviderBuyFeatureOrderCustomIdEnum];

/** How the URL of a provider's checkout page is obtained. */
export const ProviderBuyFeatureRedirectionEnum = {
  HttpRedirection: 'HTTP_REDIRECTION',
  JsonRedirection: 'JSON_REDIRECTION',
} as const;
export type ProviderBuyFeatureRedirectionEnum =
  (typeof ProviderBuyFeatureRedirectionEnum)[keyof typeof ProviderBuyFeatureRedirectionEnum];

/** Where a provider's checkout page opens. */
export const ProviderBuyFeatureBrowserEnum = {
  AppBrowser: 'APP_BROWSER',
  InAppOsBrowser: 'IN_APP_OS_BROWSER',
} as const;
export type ProviderBuyFeatureBrowserEnum =
  (typeof ProviderBuyFeatureBrowserEnum)[keyof typeof ProviderBuyFeatureBrowserEnum];
