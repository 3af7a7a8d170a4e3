export { handleShowNotification } from './handleShowNotification';
export { NotificationManager } from './NotificationManager';
export {
  clearNotificationSkipPredicates,
  getNotificationSkipPredicates,
  type NotificationSkipPredicate,
  registerNotificationSkipPredicate,
} from './skipPredicates';
