import { toggleDeviceNotifications } from '~/actions/notification';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { type NotificationChannel, type NotificationPermission, phoneNotifications } from '~/platform/notifications';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import { createNotificationChannels, listNotificationChannels, withinPatience } from './channels';

type Answer = 'authorized' | 'denied';

const readStatus = async () => (await phoneNotifications.readPermission()).status;
const isAllowed = (status: NotificationPermission) => status === 'authorized' || status === 'provisional';

/** Reads which notifications the phone allows, and opens its permission prompts and settings. */
export const NotificationsService = {
  /** The ids of the channels that the owner has blocked. Never fails. */
  async getBlockedNotifications(): Promise<Map<string, true>> {
    try {
      const blocked = isAllowed(await readStatus())
        ? (await phoneNotifications.listChannels()).filter((channel) => channel.blocked)
        : listNotificationChannels();
      return new Map(blocked.map(({ id }) => [id, true]));
    } catch (error) {
      AppLogger.error(error, strings('notifications.error_checking_permission'));
      return new Map();
    }
  },

  /** Also prompts the owner, unless `ask` is false or nothing is missing. */
  async getAllPermissions(ask = true): Promise<{ permission: Answer }> {
    await createNotificationChannels();
    const permission = await withinPatience(this.hasPerimssion());
    const blocked = await withinPatience(this.getBlockedNotifications());
    const isMissing = permission !== 'authorized' || blocked.size > 0;
    return { permission: ask && isMissing ? await this.requestPermission() : permission };
  },

  async isDeviceNotificationEnabled(): Promise<boolean> {
    const deviceNotificationEnabled = (await readStatus()) === 'authorized';
    ReduxService.store.dispatch(toggleDeviceNotifications(deviceNotificationEnabled));
    return deviceNotificationEnabled;
  },

  /** Also returns "authorized" while the owner has not been asked yet. */
  async hasPerimssion(): Promise<Answer> {
    return (await readStatus()) === 'denied' ? 'denied' : 'authorized';
  },

  async requestPermission(): Promise<Answer> {
    const { status } = await phoneNotifications.requestPermission();
    return isAllowed(status) ? 'authorized' : 'denied';
  },

  /** Explains why the phone is about to ask, and shows its prompt if the user agrees. Never fails. */
  async requestPushNotificationsPermission(): Promise<void> {
    try {
      const isAgreed = await this.asyncAlert(
        strings('notifications.prompt_title'),
        strings('notifications.prompt_desc'),
      );
      if (isAgreed) await this.requestPermission();
    } catch (error) {
      AppLogger.error(error, strings('notifications.error_checking_permission'));
    }
  },

  openSystemSettings(): void {
    phoneNotifications
      .openSettings()
      .catch((error) => AppLogger.error(error, "The phone's settings could not be opened"));
  },

  createChannel: (channel: NotificationChannel) => phoneNotifications.createChannel(channel),

  /** Resolves with whether the user agrees. */
  asyncAlert: (title: string, message: string): Promise<boolean> =>
    new Promise((resolve) => {
      showAlert({
        title,
        message,
        cancelable: false,
        buttons: [
          { text: strings('notifications.prompt_cancel'), style: 'cancel', onPress: () => resolve(false) },
          { text: strings('notifications.prompt_ok'), onPress: () => resolve(true) },
        ],
      });
    }),

  setBadgeCount: (count: number) => phoneNotifications.setBadgeCount(count),
};
