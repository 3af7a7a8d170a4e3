export { type AmountOptions, formatAmount, getAmount, getUsdAmount } from './amounts';
export { formatMenuItemDate } from './formatMenuItemDate';
export { getNetworkFees, hasNetworkFeeFields, type NetworkFees } from './getNetworkFees';
export { getNotificationBadge } from './getNotificationBadge';
export { isNotificationsFeatureEnabled } from './isNotificationsFeatureEnabled';
export {
  hasNotificationSubscriptionExpired,
  hasUserTurnedOffNotificationsOnce,
  setUserHasTurnedOffNotificationsOnce,
  updateNotificationSubscriptionExpiration,
} from './marks';
export { notificationStorage, qxStorage } from './storage';
