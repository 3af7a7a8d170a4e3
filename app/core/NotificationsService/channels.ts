import { withTimeLimit } from '@nembra/controller-host';
import { STORAGE_IDS } from '~/constants/notifications';
import { strings } from '~/locales/i18n';
import { type NotificationChannel, phoneNotifications } from '~/platform/notifications';

const PHONE_PATIENCE_MS = 5000;

/** The channels that the owner can switch on and off in the phone's settings. */
export const listNotificationChannels = (): NotificationChannel[] => [
  {
    id: STORAGE_IDS.DEFAULT_NOTIFICATION_CHANNEL_ID,
    name: strings('notifications.channel_activity'),
    isImportant: true,
  },
  {
    id: STORAGE_IDS.ANNOUNCEMENT_NOTIFICATION_CHANNEL_ID,
    name: strings('notifications.channel_announcements'),
    isImportant: false,
  },
];

/** If the phone does not create a channel in time, the other channels still work. */
export async function createNotificationChannels(): Promise<void> {
  await Promise.allSettled(
    listNotificationChannels().map((channel) => withinPatience(phoneNotifications.createChannel(channel))),
  );
}

export const withinPatience = <Result>(work: Promise<Result>): Promise<Result> =>
  withTimeLimit(work, PHONE_PATIENCE_MS, () => {
    throw new Error('The phone does not answer about its notifications');
  });
