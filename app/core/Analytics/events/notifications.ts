/**
 * Names the events of reading and opening notifications and of creating price alerts.
 */
export const notificationsEvents = {
  NOTIFICATIONS_MARKED_ALL_AS_READ: 'Notifications Marked All As Read',
  NOTIFICATION_CLICKED: 'Notification Clicked',
  NOTIFICATION_DETAIL_CLICKED: 'Notification Detail Clicked',
  PRICE_ALERT_CREATION_INTERACTION: 'Price Alert Creation Interaction',
} as const;
