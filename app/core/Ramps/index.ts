export { aggregatorOrderToFiatOrder } from './fiatOrders/aggregatorOrders';
export { getOrderAnalyticsPayload } from './fiatOrders/getOrderAnalyticsPayload';
export { processCustomOrderId, processFiatOrder, processOrder, stateHasOrder } from './fiatOrders/processFiatOrder';
export { refreshFiatOrders } from './fiatOrders/refreshFiatOrders';
export { forgetRampRecords } from './forgetRampRecords';
export {
  emitOrderConfirmedAnalyticsFromCallback,
  emitTerminalOrderAnalyticsFromCallback,
  handleOrderStatusChangedForMetrics,
  handleOrderStatusChangedForNotifications,
  reportMissedEnds,
  shouldShowOrderStatusToast,
} from './handleOrderStatusChanged';
export {
  deleteHeadlessOrderContext,
  getHeadlessOrderContext,
  resetHeadlessOrderContexts,
  setHeadlessOrderContext,
} from './headlessOrderContexts';
export { listBoughtToken } from './listBoughtToken';
export {
  buildHeadlessTransactionFailedParams,
  buildRampsTransactionConfirmedParams,
  buildV2AnalyticsPayload,
} from './orderEvents';
export { refreshBalancesOfChain } from './refreshBalancesOfChain';
export { getSdkEnvironment, SDK } from './SDK';
export { getSalePayment, type SalePayment } from './sale/getSalePayment';
export { noteSaleTransaction, SaleError, type SaleObstacle, sendSaleTransaction } from './sale/sendSaleTransaction';
export { type OrderNews, resetOrderToasts, showV2OrderToast } from './showV2OrderToast';
export {
  hasEmittedTerminalOrderAnalytics,
  markTerminalOrderAnalyticsEmitted,
  resetTerminalOrderAnalytics,
} from './terminalOrderAnalytics';
export { type RampEventName, trackEvent } from './trackEvent';
