export type NotificationPermission = 'not-determined' | 'denied' | 'authorized' | 'provisional';
export type PermissionState = { status: NotificationPermission; canAsk: boolean };

export type NotificationChannel = { id: string; name: string; isImportant: boolean };
export type PhoneChannel = { id: string; blocked?: boolean };

/** The phone's notifications, which reach the user while the app is in the background. */
export type PhoneNotifications = {
  readPermission(): Promise<PermissionState>;
  /** Shows the phone's permission prompt, if the phone still allows it. */
  requestPermission(): Promise<PermissionState>;
  listChannels(): Promise<PhoneChannel[]>;
  createChannel(channel: NotificationChannel): Promise<void>;
  /** Opens the phone's settings for this app's notifications. */
  openSettings(): Promise<void>;
  /** The number on the app's icon. */
  setBadgeCount(count: number): Promise<void>;

  /** The token that identifies this phone to the push service. Rejects if the service is missing or unreachable. */
  getPushToken(): Promise<string>;
  /** Invalidates the token: pushes to it are no longer delivered. */
  deletePushToken(): Promise<void>;
  onPushTokenChange(listener: (token: string) => void): () => void;
  /** Called for each push while the app is in the foreground. The push is shown only if every listener returns true. */
  onPush(listener: (data: unknown) => boolean): () => void;
  /** Called with the data of each notification that the user presses, including the one that has started the app. */
  onPress(listener: (data: unknown) => void): () => void;
};
