export { formatAmount, getOrderAmount } from './amounts';
export {
  endOpenRampsBuyCufChildrenByName,
  endRampsBuyCufChildTrace,
  RAMPS_BUY_CUF_END_REASON,
  RAMPS_BUY_CUF_PATH,
  RAMPS_BUY_CUF_TAG,
  startRampsBuyCufChildTrace,
} from './buyTrace';
export { getCaipChainIdFromCryptoCurrency, getEvmHexChainId } from './chainIds';
export { buildBaseProps, extractHostname, redactUrlForAnalytics } from './checkoutAnalytics';
export { DelayToken, renderDelayToken, timeToDescription } from './delays';
export { extractOrderCode } from './extractOrderCode';
export { isRampsServiceDisruptionActive } from './isRampsServiceDisruptionActive';
export { getRedirectPathsAndParams, parseRampIntent, type RampIntent } from './links';
export { type DisplayOrder, mergeDisplayOrders } from './mergeDisplayOrders';
export { normalizeAssetIdForApi } from './normalizeAssetIdForApi';
export { getRampCallbackBaseUrl, isRampCallback } from './rampCallback';
