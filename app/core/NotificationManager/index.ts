export {
  type BrazeClient,
  type BrazeSubscription,
  getBrazeInitialPush,
  setBrazeClient,
  subscribeToBrazePushOpens,
} from './braze';
export { handleShowNotification } from './handleShowNotification';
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
