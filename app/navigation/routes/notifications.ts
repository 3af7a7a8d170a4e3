import type { ProcessedNotification } from '@nembra/notification-services-controller';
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
  SHEET: { PUSH_NOTIFICATION_NUDGE: 'SheetPushNotificationNudge' },
} as const;

type Params = {
  [names.NOTIFICATIONS.DETAILS]: { notification: ProcessedNotification };
};

export const notificationsRouteNames: AreaRoutes<typeof names, Params> = { names };
