export { createQuickBuyNavDetails } from './createQuickBuyNavDetails';
export { QuickBuy } from './QuickBuy';
export { getReceiveTokenCandidates } from './tokens/defaults';
export { toTargetToken } from './tokens/toTargetToken';
export { isVorn } from './tokens/useTradeTokens';
export {
  narrowQuickBuyOriginalEntryPoint,
  type QuickBuyAnalyticsContext,
  resolveQuickBuyOriginalEntryPointFromPositionSource,
  resolveQuickBuyOriginalEntryPointFromProfile,
} from './trade/analytics';
export { followSubmittedTrade } from './trade/followSubmittedTrade';
export { QuickBuyToasts } from './trade/QuickBuyToasts';
export { markQuickBuyTradeSettled } from './trade/tradeRegistry';
export { type QuickBuyFeatures, type QuickBuyTarget, TOP_TRADERS_QUICK_BUY_FEATURES } from './types';
export { useQuickBuyButton } from './useQuickBuyButton';
