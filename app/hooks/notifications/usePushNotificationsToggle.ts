import { useState } from 'react';
import { disablePushNotifications, enablePushNotifications } from '~/actions/notificationServices';
import { requestPushPermissions } from '~/core/NotificationsService';
import { setUserHasTurnedOffNotificationsOnce } from '~/util/notifications';

/**
 * Registers this phone for push notifications, or unregisters it. The registration is removed again if the user denies
 * the phone's permission.
 */
export function usePushNotificationsToggle() {
  const [loading, setLoading] = useState(false);

  async function togglePushNotification(enabled: boolean): Promise<void> {
    setLoading(true);
    try {
      if (enabled) await requestPushPermissions();
      // Record this first, or the features that suggest notifications could enable them again.
      else await setUserHasTurnedOffNotificationsOnce();
      await (enabled ? enablePushNotifications() : disablePushNotifications());
    } finally {
      setLoading(false);
    }
  }

  return { togglePushNotification, loading };
}
