export { getBrazeInitialPush, subscribeToBrazePushOpens } from './braze';
export { handleShowNotification } from './handleShowNotification';
export { hearMarketingPush } from './marketingPushes';
export { NotificationManager } from './NotificationManager';
export {
  extractPushNotificationData,
  extractPushNotificationDeeplink,
  type PushData,
  toFcmDataStringRecord,
} from './pushMessages';
export {
  clearNotificationSkipPredicates,
  getNotificationSkipPredicates,
  type NotificationSkipPredicate,
  registerNotificationSkipPredicate,
} from './skipPredicates';
