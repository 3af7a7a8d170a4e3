import type { InAppNotification, SimpleNotification, TransactionNotification } from '~/reducers/notification/types';

const show = (notification: InAppNotification) => ({ type: 'SHOW_NOTIFICATION', notification }) as const;

export const showSimpleNotification = (notification: Omit<SimpleNotification, 'type' | 'isVisible'>) =>
  show({ ...notification, type: 'simple', isVisible: true });

/** Shows a notification about a transaction. It replaces a pending or visible one about the same transaction. */
export const showTransactionNotification = (notification: Omit<TransactionNotification, 'id' | 'type' | 'isVisible'>) =>
  show({ ...notification, id: notification.transaction.id, type: 'transaction', isVisible: true });

/** Records whether the phone's settings allow notifications. */
export const toggleDeviceNotifications = (deviceNotificationEnabled: boolean) =>
  ({ type: 'TOGGLE_DEVICE_NOTIFICATIONS', deviceNotificationEnabled }) as const;

export const hideCurrentNotification = () => ({ type: 'HIDE_CURRENT_NOTIFICATION' }) as const;
export const removeNotificationById = (id: string) => ({ type: 'REMOVE_NOTIFICATION_BY_ID', id }) as const;
export const removeNotVisibleNotifications = () => ({ type: 'REMOVE_NOT_VISIBLE_NOTIFICATIONS' }) as const;
