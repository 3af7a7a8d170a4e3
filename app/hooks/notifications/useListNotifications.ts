import { useState } from 'react';
import { useSelector } from 'react-redux';
import { assertIsFeatureEnabled, fetchNotifications } from '~/actions/notificationServices';
import { getNotificationsList, selectIsFetchingNembraNotifications } from '~/selectors/notificationServices';

/** The list, and the way to fetch it anew. `error` is the failure of the last fetch, or null. */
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
