import type { NotificationSection } from '@nembra/notification-services-controller';
import { useSelector } from 'react-redux';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';
import { useNotificationStoragePreferences } from './useNotificationStoragePreferences';

/** Whether a feature can notify the user, and through which channels. */
export function useFeatureNotificationsStatus(section: NotificationSection) {
  const isMasterEnabled = useSelector(selectIsNembraNotificationsEnabled);
  const { preferences, isLoading, getSectionChannels } = useNotificationStoragePreferences();
  const { pushNotificationsEnabled, inAppNotificationsEnabled } = getSectionChannels(section);
  return {
    isMasterEnabled,
    isPushEnabled: pushNotificationsEnabled,
    isInAppEnabled: inAppNotificationsEnabled,
    hasNotificationPreferences: preferences !== null,
    isPreferencesLoading: isLoading,
  };
}
