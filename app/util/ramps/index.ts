export { formatAmount, getOrderAmount } from './amounts';
export {
  endOpenRampsBuyCufChildrenByName,
  endRampsBuyCufChildTrace,
  endRampsBuyCufTrace,
  RAMPS_BUY_CUF_BOUNDARY,
  RAMPS_BUY_CUF_END_REASON,
  RAMPS_BUY_CUF_PATH,
  RAMPS_BUY_CUF_SURFACE,
  RAMPS_BUY_CUF_TAG,
  type RampsBuySurface,
  startRampsBuyCufChildTrace,
  startRampsBuyCufTrace,
} from './buyTrace';
export { getCaipChainIdFromCryptoCurrency, getEvmHexChainId } from './chainIds';
export { buildBaseProps, extractHostname, redactUrlForAnalytics } from './checkoutAnalytics';
export { DelayToken, renderDelayToken, timeToDescription } from './delays';
export { extractOrderCode } from './extractOrderCode';
export { getAssetId } from './getAssetId';
export { isBailedOrderStatus } from './isBailedOrderStatus';
export { isRampsServiceDisruptionActive } from './isRampsServiceDisruptionActive';
export { getProviderBuyLimit, getProviderLimitMessage, isProviderLimitError } from './limits';
export { getRedirectPathsAndParams, parseRampIntent, type RampIntent } from './links';
export { type DisplayOrder, mergeDisplayOrders } from './mergeDisplayOrders';
export { normalizeAssetIdForApi } from './normalizeAssetIdForApi';
export {
  buildQuoteWithRedirectUrl,
  getCheckoutContext,
  getProviderDeeplinkRedirectUrl,
  getQuoteBuyUserAgent,
  getQuoteProviderName,
  getWidgetRedirectConfig,
} from './quotes';
export { getRampCallbackBaseUrl, isProviderReturn, isRampCallback } from './rampCallback';
export { resolveRampControllerAssetId } from './resolveRampControllerAssetId';
