import { useState } from 'react';
import { disablePushNotifications, enablePushNotifications } from '~/actions/notificationServices';
import { requestPushPermissions } from '~/core/NotificationsService';
import { setUserHasTurnedOffNotificationsOnce } from '~/util/notifications';

/** Registers this phone for pushes, or takes the registration back. Without the owner's permission it does not stay. */
export function usePushNotificationsToggle() {
  const [loading, setLoading] = useState(false);

  async function togglePushNotification(enabled: boolean): Promise<void> {
    setLoading(true);
    try {
      if (enabled) await requestPushPermissions();
      // Before the switch is off, or whatever wins people for notifications would switch it on again.
      else await setUserHasTurnedOffNotificationsOnce();
      await (enabled ? enablePushNotifications() : disablePushNotifications());
    } finally {
      setLoading(false);
    }
  }

  return { togglePushNotification, loading };
}
