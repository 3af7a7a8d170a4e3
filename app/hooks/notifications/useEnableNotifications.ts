import { useStore } from 'react-redux';
import { assertIsFeatureEnabled, enableNotifications as enable } from '~/actions/notificationServices';
import { requestPushPermissions } from '~/core/NotificationsService';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { updateNotificationSubscriptionExpiration } from '~/util/notifications';

/**
 * Asks for the phone's permission, and switches notifications on. Without the permission, only the list in the app
 * works. The user's marketing consent also applies to notifications.
 */
export function useEnableNotifications() {
  const store = useStore<RootState>();

  async function enableNotifications(): Promise<void> {
    assertIsFeatureEnabled();
    await requestPushPermissions().catch((error) =>
      AppLogger.log('The phone could not ask about notifications', error),
    );
    const hasMarketingConsent = Boolean(store.getState().security.dataCollectionForMarketing);
    await enable({ hasMarketingConsent, productAnnouncementEnabled: true });
    await updateNotificationSubscriptionExpiration();
  }

  return { enableNotifications };
}
