export { formatAmount, getOrderAmount } from './amounts';
export { getCaipChainIdFromCryptoCurrency, getEvmHexChainId } from './chainIds';
export { DelayToken, renderDelayToken, timeToDescription } from './delays';
export { extractOrderCode } from './extractOrderCode';
export { normalizeAssetIdForApi } from './normalizeAssetIdForApi';
