export const LIB_VERSION = '2.1.12';

export enum Environment {
  Development = 'development',
  Staging = 'staging',
  Production = 'production',
}

/** The kind of client that asks. */
export enum Context {
  Browser = 'browser',
  Extension = 'extension',
  Mobile = 'mobile',
  MobileAndroid = 'mobile-android',
  MobileIOS = 'mobile-ios',
  Payroll = 'payroll',
}

export enum QuoteRequestType {
  individual = 'individual',
  batch = 'batch',
}

export enum QuoteSortBy {
  none = '0',
  reliability = '1',
  price = '2',
}

export enum ProviderAction {
  buy = 'buy',
  sell = 'sell',
}

export enum OrderOrderTypeEnum {
  Buy = 'BUY',
  Sell = 'SELL',
}

export enum OrderStatusEnum {
  Unknown = 'UNKNOWN',
  Pending = 'PENDING',
  Failed = 'FAILED',
  Completed = 'COMPLETED',
  Cancelled = 'CANCELLED',
  Expired = 'EXPIRED',
}

/** The form of an order id that a provider lets the app choose. */
export enum ProviderBuyFeatureOrderCustomIdEnum {
  Guid = 'GUID',
  Digits10 = 'DIGITS_10',
  Alpha64 = 'ALPHA_64',
}

/** How the address of a provider's checkout page is obtained. */
export enum ProviderBuyFeatureRedirectionEnum {
  HttpRedirection = 'HTTP_REDIRECTION',
  JsonRedirection = 'JSON_REDIRECTION',
}

/** Where a provider's checkout page opens. */
export enum ProviderBuyFeatureBrowserEnum {
  AppBrowser = 'APP_BROWSER',
  InAppOsBrowser = 'IN_APP_OS_BROWSER',
}
