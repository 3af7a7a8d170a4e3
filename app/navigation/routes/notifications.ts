import type { AreaRoutes } from './AreaRoutes';

const names = {
  CREATE_PRICE_ALERT: 'CreatePriceAlert',
  MANAGE_PRICE_ALERTS: 'ManagePriceAlerts',
  NOTIFICATIONS: {
    VIEW: 'NotificationsView',
    DETAILS: 'NotificationsDetails',
  },
  SETTINGS: {
    NOTIFICATIONS: 'SettingsNotifications',
    NOTIFICATION_SETTINGS_SECTION: 'SettingsNotificationSettingsSection',
  },
} as const;

export const notificationsRouteNames: AreaRoutes<typeof names> = { names };
