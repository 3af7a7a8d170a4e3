import { useStore } from 'react-redux';
import { enableNotifications as enable } from '~/actions/notificationServices';
import type { RootState } from '~/store/types';
import { updateNotificationSubscriptionExpiration } from '~/util/notifications';

/** Switches notifications on. What the user has said about marketing holds for these too. */
export function useEnableNotifications() {
  const store = useStore<RootState>();

  async function enableNotifications(): Promise<void> {
    const hasMarketingConsent = Boolean(store.getState().security.dataCollectionForMarketing);
    await enable({ hasMarketingConsent, productAnnouncementEnabled: true });
    await updateNotificationSubscriptionExpiration();
  }

  return { enableNotifications };
}
