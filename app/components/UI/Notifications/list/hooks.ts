import type { ProcessedNotification } from '@nembra/notification-services-controller';
import { useMemo } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { NotificationsService } from '~/core/NotificationsService';
import { useMarkNotificationAsRead } from '~/hooks/notifications/useMarkNotificationAsRead';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { notificationAnalyticsProperties, trackNotificationEvent } from '../analytics';
import { hasNotificationModal, listOnce } from '../kinds/NotificationComponentState';
import { openNotificationLink } from '../links';

type Navigation = { navigation: Pick<NavigationReference, 'navigate'> };

export function useNotificationFilters({ notifications }: { notifications: readonly ProcessedNotification[] }) {
  const allNotifications = useMemo(() => listOnce(notifications), [notifications]);
  return { allNotifications };
}

export function useMarkAsReadCallback({ notifications }: { notifications: ProcessedNotification[] }) {
  const { markNotificationAsRead, loading } = useMarkNotificationAsRead();

  function handleMarkAllAsRead(): void {
    markNotificationAsRead(notifications).catch(logUnmarked);
    clearBadge();
    trackNotificationEvent(KestlyticsEvents.NOTIFICATIONS_MARKED_ALL_AS_READ);
  }

  return { handleMarkAllAsRead, loading };
}

export function useNotificationOnClick({ navigation }: Navigation) {
  const { markNotificationAsRead } = useMarkNotificationAsRead();

  function handleNotificationClickMetricsAndUpdates(notification: ProcessedNotification): void {
    const { id, type, isRead } = notification;
    markNotificationAsRead([{ id, type, isRead }]).catch(logUnmarked);
    trackNotificationEvent(KestlyticsEvents.NOTIFICATION_CLICKED, notificationAnalyticsProperties(notification));
  }

  /** Opens the notification's link if it has one, else its details page. */
  function onNotificationPress(notification: ProcessedNotification, url?: string): void {
    handleNotificationClickMetricsAndUpdates(notification);
    if (url) openNotificationLink(url);
    else if (hasNotificationModal(notification.type)) {
      navigation.navigate(RouteNames.NOTIFICATIONS.DETAILS, { notification });
    }
  }

  return { onNotificationPress, handleNotificationClickMetricsAndUpdates };
}

const logUnmarked = (error: unknown) => AppLogger.log('Notifications could not be marked as read', error);

const clearBadge = () =>
  void Promise.resolve(NotificationsService.setBadgeCount(0)).catch((error) =>
    AppLogger.log("The badge of the app's icon could not be cleared", error),
  );
