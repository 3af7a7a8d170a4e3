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

/** What the back end keeps of the user's choices. Null until notifications were first switched on. */
export function useNotificationStoragePreferences() {
  const isEnabled = useSelector(selectIsNembraNotificationsEnabled);
  const { data, isPending, error, refetch } = useQuery<NotificationPreferences | null>({
    queryKey: NOTIFICATION_PREFERENCES_QUERY_KEY,
    refetchOnMount: 'always',
  });

  /** Fails when the back end has not taken it; the answer then says what holds. */
  async function updateSectionChannel(
    section: NotificationSection,
    channel: NotificationChannelKey,
    enabled: boolean,
  ): Promise<void> {
    await updateSectionChannels(section, { [channel]: enabled });
    // The list hides and shows the entries of the section.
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
