export { formatAmount, getOrderAmount } from './amounts';
export { getCaipChainIdFromCryptoCurrency, getEvmHexChainId } from './chainIds';
export { DelayToken, renderDelayToken, timeToDescription } from './delays';
export { extractOrderCode } from './extractOrderCode';
export { isRampsServiceDisruptionActive } from './isRampsServiceDisruptionActive';
export { getRedirectPathsAndParams, parseRampIntent, type RampIntent } from './links';
export { type DisplayOrder, mergeDisplayOrders } from './mergeDisplayOrders';
export { normalizeAssetIdForApi } from './normalizeAssetIdForApi';
