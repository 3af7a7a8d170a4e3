export {
  emitOrderConfirmedAnalyticsFromCallback,
  emitTerminalOrderAnalyticsFromCallback,
  handleOrderStatusChangedForMetrics,
  handleOrderStatusChangedForNotifications,
  shouldShowOrderStatusToast,
} from './handleOrderStatusChanged';
export {
  deleteHeadlessOrderContext,
  getHeadlessOrderContext,
  resetHeadlessOrderContexts,
  setHeadlessOrderContext,
} from './headlessOrderContexts';
export {
  buildHeadlessTransactionFailedParams,
  buildRampsTransactionConfirmedParams,
  buildV2AnalyticsPayload,
} from './orderEvents';
export { type OrderNews, resetOrderToasts, showV2OrderToast } from './showV2OrderToast';
export {
  hasEmittedTerminalOrderAnalytics,
  markTerminalOrderAnalyticsEmitted,
  resetTerminalOrderAnalytics,
} from './terminalOrderAnalytics';
export { type RampEventName, trackEvent } from './trackEvent';
