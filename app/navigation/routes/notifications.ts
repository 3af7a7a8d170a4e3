import type { NotificationSection, ProcessedNotification } from '@nembra/notification-services-controller';
import type { CaipAssetType } from '@nembra/primitives';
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
  SHEET: {
    PUSH_NOTIFICATION_NUDGE: 'SheetPushNotificationNudge',
    PUSH_PRE_PROMPT_NEW_USER: 'SheetPushPrePromptNewUser',
    PUSH_PRE_PROMPT_EXISTING_USER: 'SheetPushPrePromptExistingUser',
  },
} as const;

type Params = {
  [names.MANAGE_PRICE_ALERTS]: { assetId: CaipAssetType; symbol: string };
  /** With an `alertId`, the screen edits that alert. */
  [names.CREATE_PRICE_ALERT]: { assetId: CaipAssetType; symbol: string; alertId?: string };
  [names.NOTIFICATIONS.DETAILS]: { notification: ProcessedNotification };
  /** Says what the user would miss: requests to approve, or news of payments. */
  [names.SHEET.PUSH_NOTIFICATION_NUDGE]: { isForRequests: boolean };
  [names.SETTINGS.NOTIFICATION_SETTINGS_SECTION]: { type: NotificationSection };
};

export const notificationsRouteNames: AreaRoutes<typeof names, Params> = { names };
