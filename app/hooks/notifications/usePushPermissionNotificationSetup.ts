import { ToastSeverity, toast } from '@nembra/design-system';
import { useStore } from 'react-redux';
import {
  assertIsFeatureEnabled,
  enableNotifications,
  hasNotificationPreferences,
  setMarketingNotificationPreferencesEnabled,
} from '~/actions/notificationServices';
import { requestPushPermissions } from '~/core/NotificationsService';
import { strings } from '~/locales/i18n';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { updateNotificationSubscriptionExpiration } from '~/util/notifications';

/** Handles the user's consent in the pre-prompt. Neither function ever rejects. */
export function usePushPermissionNotificationSetup() {
  const store = useStore<RootState>();

  async function requestPushPermission(): Promise<boolean> {
    try {
      assertIsFeatureEnabled();
      return await requestPushPermissions();
    } catch (error) {
      AppLogger.error(error, 'Failed to request push permission from pre-prompt');
      return false;
    }
  }

  async function enableNotificationsInBackground(registerPushNotifications: boolean): Promise<void> {
    // The sheet says that marketing messages are included. Respect an earlier refusal of marketing.
    const hasMarketingConsent = store.getState().security.dataCollectionForMarketing !== false;
    try {
      if (await hasNotificationPreferences()) {
        await enableNotifications({ registerPushNotifications });
        if (hasMarketingConsent) await setMarketingNotificationPreferencesEnabled(true);
      } else {
        await enableNotifications({ hasMarketingConsent, productAnnouncementEnabled: true, registerPushNotifications });
      }
      await updateNotificationSubscriptionExpiration();
    } catch (error) {
      AppLogger.error(error, 'Failed to enable notifications from push pre-prompt');
      // The sheet has closed, so a toast must report the failure.
      toast({ title: strings('notifications.enable_failed'), severity: ToastSeverity.Danger });
    }
  }

  return { enableNotificationsInBackground, requestPushPermission };
}
