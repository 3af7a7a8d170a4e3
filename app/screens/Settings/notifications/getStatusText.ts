import type { NotificationChannels } from '@nembra/authenticated-user-storage';
import { strings } from '~/locales/i18n';

/** Names the active notification channels of a section. */
export function getStatusText(preferences: Partial<NotificationChannels> | undefined): string {
  const channels = [
    preferences?.pushNotificationsEnabled && strings('app_settings.notifications_opts.status_push'),
    preferences?.inAppNotificationsEnabled && strings('app_settings.notifications_opts.status_in_app'),
  ];
  return channels.filter(Boolean).join(', ') || strings('app_settings.notifications_opts.status_off');
}
