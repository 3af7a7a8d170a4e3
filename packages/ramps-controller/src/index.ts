/** Buying and selling crypto for money: providers, quotes and orders. */

export type * from './catalogue';
export { createRequestSelector } from './createRequestSelector';
export { getDefaultRampsControllerState } from './defaultState';
export {
  getBaseUrl,
  getDefaultRedirectCallbackUrl,
  RampsApiService,
  RampsEnvironment,
  type RampsUrls,
} from './environments';
export { getRampsErrorInfo, RAMPS_ERROR_CODES, RegionNotServedError } from './errors';
export { getInternalOrderCode } from './getInternalOrderCode';
export {
  getHeadlessProviderAllowlist,
  HEADLESS_ALL_PROVIDERS_FEATURE_VERSION,
  isHeadlessAllProvidersEnabled,
  MONEY_HEADLESS_ALL_PROVIDERS_FLAG_KEY,
} from './headlessProviders';
export {
  isTerminalOrderStatus,
  type RampsOrder,
  type RampsOrderAnswer,
  type RampsOrderCurrency,
  type RampsOrderProvider,
  RampsOrderStatus,
} from './orders';
export {
  getProvidersServingAsset,
  isCustomActionQuote,
  isExternalBrowserQuote,
  isFiatDepositAvailable,
  isInAppOnlyQuote,
  isNativeProvider,
  normalizeHeadlessProviderId,
  providerServesAsset,
  regionHasProviderForAsset,
} from './providerRules';
export { RampsController, type RampsControllerOptions } from './RampsController';
export { RampsService, type RampsServiceOptions } from './RampsService';
export {
  createCacheKey,
  createErrorState,
  createLoadingState,
  createSuccessState,
  DEFAULT_REQUEST_CACHE_MAX_SIZE,
  DEFAULT_REQUEST_CACHE_TTL,
  isCacheExpired,
  type RequestState,
  RequestStatus,
} from './requestCache';
export { RAMPS_CONTROLLER_REQUIRED_SERVICE_ACTIONS } from './requiredServiceActions';
export {
  getTransakApiMessage,
  isTransakPhoneRegisteredError,
  TRANSAK_ERROR_CODES,
  TransakApiError,
} from './TransakApiError';
export { TransakEnvironment, TransakOrderIdTransformer } from './TransakOrderIdTransformer';
export { TransakService, type TransakServiceOptions, type TransakUrls } from './TransakService';
export type * from './transakTypes';
export type * from './types';
