import {
  getNotificationSubtype,
  isOnChainNotification,
  type ProcessedNotification,
} from '@nembra/notification-services-controller';
import type { KestlyticsEvents } from '~/core/Analytics';
import { eventTracker } from '~/util/analytics';

/** Only for on-chain events. */
export function onChainAnalyticProperties(notification: ProcessedNotification): { chain_id?: number } {
  if (!('notification_type' in notification) || !isOnChainNotification(notification)) return {};
  const { chain_id } = notification.payload;
  return chain_id ? { chain_id } : {};
}

export const notificationAnalyticsProperties = (notification: ProcessedNotification) => ({
  notification_id: notification.id,
  notification_type: 'notification_type' in notification ? notification.notification_type : notification.type,
  notification_subtype: getNotificationSubtype(notification),
  ...onChainAnalyticProperties(notification),
});

type Event = (typeof KestlyticsEvents)[keyof typeof KestlyticsEvents];

export const trackNotificationEvent = (event: Event, properties: Record<string, string | number> = {}): void =>
  eventTracker.track(event, properties);
