import type { NotificationPreferences } from '@nembra/authenticated-user-storage';
import { type NotificationSection, readSectionChannels } from '@nembra/notification-services-controller';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import {
  fetchNotifications,
  NOTIFICATION_PREFERENCES_QUERY_KEY,
  type NotificationChannelKey,
  updateSectionChannels,
} from '~/actions/notificationServices';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';
import { AppLogger } from '~/util/logger';

/**
 * The notification preferences that the back end stores. Null until notifications are switched on for the first time.
 */
export function useNotificationStoragePreferences() {
  const isEnabled = useSelector(selectIsNembraNotificationsEnabled);
  const { data, isPending, error, refetch } = useQuery<NotificationPreferences | null>({
    queryKey: NOTIFICATION_PREFERENCES_QUERY_KEY,
    refetchOnMount: 'always',
  });

  /** Rejects if the back end has not stored the change. */
  async function updateSectionChannel(
    section: NotificationSection,
    channel: NotificationChannelKey,
    enabled: boolean,
  ): Promise<void> {
    await updateSectionChannels(section, { [channel]: enabled });
    // Reload the list, which shows or hides the section's entries.
    if (isEnabled && channel === 'inAppNotificationsEnabled') {
      fetchNotifications().catch((failure) => AppLogger.log('The list could not be refreshed', failure));
    }
  }

  return {
    preferences: data ?? null,
    isLoading: isPending,
    error,
    refetch,
    getSectionChannels: (section: NotificationSection) => readSectionChannels(data, section),
    updateSectionChannel,
  };
}
