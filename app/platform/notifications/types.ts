export type NotificationPermission = 'not-determined' | 'denied' | 'authorized' | 'provisional';
export type PermissionState = { status: NotificationPermission; canAsk: boolean };

export type NotificationChannel = { id: string; name: string; isImportant: boolean };
export type PhoneChannel = { id: string; blocked?: boolean };

/** What the phone can tell its owner while the app is out of sight. */
export type PhoneNotifications = {
  readPermission(): Promise<PermissionState>;
  /** Shows the phone's own question, where it still may be asked. */
  requestPermission(): Promise<PermissionState>;
  listChannels(): Promise<PhoneChannel[]>;
  createChannel(channel: NotificationChannel): Promise<void>;
  /** The phone's page about this app's notifications. */
  openSettings(): Promise<void>;
  /** The number on the app's icon. */
  setBadgeCount(count: number): Promise<void>;

  /** By which the push service finds this phone. Fails where there is no such service, or no way to it. */
  getPushToken(): Promise<string>;
  /** Nothing reaches the phone by the old token any more. */
  deletePushToken(): Promise<void>;
  onPushTokenChange(listener: (token: string) => void): () => void;
  /** Called for each push while the app is in front. It is shown when a listener says so, and none forbids it. */
  onPush(listener: (data: unknown) => boolean): () => void;
  /** Called with the data of each notification that is pressed, also of the one that has started the app. */
  onPress(listener: (data: unknown) => void): () => void;
};
