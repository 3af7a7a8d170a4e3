import { useState } from 'react';
import { useSelector } from 'react-redux';
import { assertIsFeatureEnabled, fetchNotifications } from '~/actions/notificationServices';
import { getNotificationsList, selectIsFetchingNembraNotifications } from '~/selectors/notificationServices';

/** The list of notifications and a function that reloads it. `error` is the error of the last load, or null. */
export function useListNotifications() {
  const notificationsData = useSelector(getNotificationsList);
  const isLoading = useSelector(selectIsFetchingNembraNotifications);
  const [error, setError] = useState<unknown>(null);

  async function listNotifications(): Promise<void> {
    assertIsFeatureEnabled();
    setError(null);
    try {
      await fetchNotifications();
    } catch (failure) {
      setError(failure);
    }
  }

  return { listNotifications, notificationsData, isLoading, error };
}
