import type { MarkableNotification } from '@nembra/notification-services-controller';
import { useState } from 'react';
import { assertIsFeatureEnabled, markNotificationsAsRead } from '~/actions/notificationServices';

export function useMarkNotificationAsRead() {
  const [loading, setLoading] = useState(false);

  async function markNotificationAsRead(notifications: MarkableNotification[]): Promise<void> {
    assertIsFeatureEnabled();
    setLoading(true);
    try {
      await markNotificationsAsRead(notifications);
    } finally {
      setLoading(false);
    }
  }

  return { markNotificationAsRead, loading };
}
