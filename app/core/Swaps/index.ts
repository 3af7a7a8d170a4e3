export { BatchSignTracker } from './BatchSignTracker';
export { type BridgeTokenPage, fetchPopularBridgeTokens, searchBridgeTokens } from './bridgeTokens';
export {
  getIsBridgeTransaction,
  hidePostTradeNotificationSurface,
  isHardwareBridgeTransaction,
  isPostTradeNotificationTransaction,
  showPostTradeNotificationSurface,
  withPostTradeNotificationSuppression,
} from './postTradeNotifications';
export { fetchTokenExchangeRates, getTokenExchangeRate, type TokenPrices } from './prices';
