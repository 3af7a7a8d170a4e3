import { useState } from 'react';
import { useSelector } from 'react-redux';
import { assertIsFeatureEnabled, disableNotifications as disable } from '~/actions/notificationServices';
import {
  selectIsNembraNotificationsEnabled,
  selectIsUpdatingNembraNotifications,
} from '~/selectors/notificationServices';
import { AppLogger } from '~/util/logger';
import { usePushNotificationsToggle } from './usePushNotificationsToggle';

/**
 * Switches notifications off. `data` is true while they are on. To show a spinner, combine the flags with
 * `useContiguousLoading`.
 */
export function useDisableNotifications() {
  const data = useSelector(selectIsNembraNotificationsEnabled);
  const isUpdating = useSelector(selectIsUpdatingNembraNotifications);
  const { togglePushNotification, loading: isPushChanging } = usePushNotificationsToggle();
  const [error, setError] = useState<string>();

  async function disableNotifications(): Promise<void> {
    assertIsFeatureEnabled();
    setError(undefined);
    await togglePushNotification(false);
    try {
      await disable();
    } catch (failure) {
      AppLogger.error(failure, 'Failed to disable push notifications');
      setError('Failed to disable push notifications');
    }
  }

  return { disableNotifications, loading: isUpdating && isPushChanging, error, data };
}
