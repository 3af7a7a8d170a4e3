import * as Notifications from 'expo-notifications';
import { Linking } from 'react-native';
import { appInfo } from '~/platform/app-info';
import { whilePhoneAsks } from '~/platform/phone-question';
import type { PermissionState, PhoneNotifications } from './types';

export type * from './types';

export const phoneNotifications: PhoneNotifications = {
  readPermission: async () => toState(await Notifications.getPermissionsAsync()),
  requestPermission: async () => toState(await whilePhoneAsks(() => Notifications.requestPermissionsAsync())),
  async listChannels() {
    const channels = await Notifications.getNotificationChannelsAsync();
    return channels.map(({ id, importance }) => ({
      id,
      blocked: importance === Notifications.AndroidImportance.NONE,
    }));
  },
  async createChannel({ id, name, isImportant }) {
    const { HIGH, DEFAULT } = Notifications.AndroidImportance;
    await Notifications.setNotificationChannelAsync(id, { name, importance: isImportant ? HIGH : DEFAULT });
  },
  openSettings: () =>
    Linking.sendIntent('android.settings.APP_NOTIFICATION_SETTINGS', [
      { key: 'android.provider.extra.APP_PACKAGE', value: appInfo.bundleId },
      // Some phones lack this page. Open the app's settings instead, which link to its notifications.
    ]).catch(() => Linking.openSettings()),
  setBadgeCount: async (count) => void (await Notifications.setBadgeCountAsync(count)),

  async getPushToken() {
    const { data } = await Notifications.getDevicePushTokenAsync();
    return String(data);
  },
  deletePushToken: () => Notifications.unregisterForNotificationsAsync(),
  onPushTokenChange(listener) {
    const subscription = Notifications.addPushTokenListener(({ data }) => listener(String(data)));
    return () => subscription.remove();
  },
  onPush(listener) {
    Notifications.setNotificationHandler({
      handleNotification: async (notification) => {
        const isShown = listener(readData(notification));
        return { shouldShowBanner: isShown, shouldShowList: isShown, shouldPlaySound: false, shouldSetBadge: false };
      },
    });
    return () => Notifications.setNotificationHandler(null);
  },
  onPress(listener) {
    let last: string | undefined;
    const hear = (response: Notifications.NotificationResponse | null) => {
      // The notification that has started the app is reported twice.
      if (!response || response.notification.request.identifier === last) return;
      last = response.notification.request.identifier;
      listener(readData(response.notification));
    };
    const subscription = Notifications.addNotificationResponseReceivedListener(hear);
    hear(Notifications.getLastNotificationResponse());
    // Clear it, or the next subscription would receive it again.
    Notifications.clearLastNotificationResponse();
    return () => subscription.remove();
  },
};

function toState({ status, canAskAgain }: Notifications.NotificationPermissionsStatus): PermissionState {
  if (status === 'granted') return { status: 'authorized', canAsk: false };
  return { status: status === 'undetermined' ? 'not-determined' : 'denied', canAsk: canAskAgain };
}

/**
 * Reads the data of a push. The back end sends data-only messages, which the library stores with the notification's
 * trigger.
 */
function readData({ request: { trigger, content } }: Notifications.Notification): unknown {
  const remote = trigger && 'remoteMessage' in trigger ? trigger.remoteMessage : undefined;
  return remote?.data ?? content.data;
}
