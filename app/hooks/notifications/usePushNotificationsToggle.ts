import { useState } from 'react';
import { disablePushNotifications, enablePushNotifications } from '~/actions/notificationServices';

/** Registers this phone for pushes, or takes the registration back. */
export function usePushNotificationsToggle() {
  const [loading, setLoading] = useState(false);

  async function togglePushNotification(enabled: boolean): Promise<void> {
    setLoading(true);
    try {
      await (enabled ? enablePushNotifications() : disablePushNotifications());
    } finally {
      setLoading(false);
    }
  }

  return { togglePushNotification, loading };
}
