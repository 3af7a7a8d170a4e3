import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  FetchFunction,
  Messenger,
} from '@nembra/controller-host';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';

export type NotificationServicesPushControllerState = {
  /** Push is registered for this phone. */
  isPushEnabled: boolean;
  fcmToken: string;
  isUpdatingFCMToken: boolean;
  /** A registration that the back end has not taken back yet. */
  tokenToRemove: string;
};

/** The phone's way to the push service. */
export type PushLine = {
  /** Fails where the phone has no push service, or cannot reach it. */
  getToken(): Promise<string>;
  /** Makes the token worthless, so that nothing reaches the phone by it. */
  deleteToken(): Promise<void>;
  onTokenChange(listener: (token: string) => void): () => void;
  /** The listener says whether the push may be shown. */
  onPush(listener: (data: unknown) => boolean): () => void;
};

export type PushConfiguration = {
  platform: string;
  os?: string;
  appVersion?: string;
  getLocale?(): string | undefined;
  line: PushLine;
  url: string;
  fetchFunction?: FetchFunction;
  /** Whether outside services may be used now; without them no push is shown. */
  isAllowed?(): boolean;
};

export type NotificationServicesPushControllerMethods = {
  /** Registers the phone and links it to the addresses. */
  enablePushNotifications(addresses: string[]): Promise<void>;
  /** The state changes at once. A removal that fails is tried again until it has held. */
  disablePushNotifications(): Promise<void>;
  /** Hears pushes without registering anything, as while the wallet is locked. */
  subscribeToPushNotifications(): Promise<void>;
  addPushNotificationLinks(addresses: string[]): Promise<void>;
  deletePushNotificationLinks(addresses: string[]): Promise<void>;
};

export type NotificationServicesPushControllerActions =
  | ControllerGetStateAction<'NotificationServicesPushController', NotificationServicesPushControllerState>
  | ActionsOf<'NotificationServicesPushController', NotificationServicesPushControllerMethods>;
export type NotificationServicesPushControllerEvents =
  | ControllerStateChangeEvent<'NotificationServicesPushController', NotificationServicesPushControllerState>
  | EventsOf<'NotificationServicesPushController', { onNewNotifications: [] }>;
export type NotificationServicesPushControllerMessenger = Messenger<
  'NotificationServicesPushController',
  NotificationServicesPushControllerActions | AuthenticationControllerActions,
  NotificationServicesPushControllerEvents
>;
