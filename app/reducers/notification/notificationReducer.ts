import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { NotificationState } from './types';

type Action = CreatedActions<typeof import('~/actions/notification')>;

export const notificationReducer = createSliceReducer<NotificationState, Action>(
  { notifications: [] },
  {
    TOGGLE_DEVICE_NOTIFICATIONS: ({ deviceNotificationEnabled }) => ({ deviceNotificationEnabled }),
    SHOW_NOTIFICATION: ({ notification }, { notifications }) => ({
      notifications: notifications.some(({ id }) => id === notification.id)
        ? notifications.map((queued) => (queued.id === notification.id ? notification : queued))
        : [...notifications, notification],
    }),
    HIDE_CURRENT_NOTIFICATION: (_, { notifications: [current, ...waiting] }) => ({
      notifications: current ? [{ ...current, isVisible: false }, ...waiting] : [],
    }),
    REMOVE_NOTIFICATION_BY_ID: ({ id }, { notifications }) => ({
      notifications: notifications.filter((notification) => notification.id !== id),
    }),
    REMOVE_NOT_VISIBLE_NOTIFICATIONS: (_, { notifications }) => ({
      notifications: notifications.filter(({ isVisible }) => isVisible),
    }),
  },
);
