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
  isPushEnabled: boolean;
  fcmToken: string;
  isUpdatingFCMToken: boolean;
  /** The token of a registration that still has to be removed at the back end. */
  tokenToRemove: string;
};

/** The phone's connection to the push service. */
export type PushLine = {
  /** Throws when the phone has no push service or cannot reach it. */
  getToken(): Promise<string>;
  /** Invalidates the token, so that no more pushes arrive with it. */
  deleteToken(): Promise<void>;
  onTokenChange(listener: (token: string) => void): () => void;
  /** The listener returns whether the push may be shown. */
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
  /** Whether external services may be used now; without them no push is shown. */
  isAllowed?(): boolean;
};

export type NotificationServicesPushControllerMethods = {
  /** Registers the phone and links it to the addresses. */
  enablePushNotifications(addresses: string[]): Promise<void>;
  /** Changes the state at once. A failed removal is repeated until it succeeds. */
  disablePushNotifications(): Promise<void>;
  /** Receives pushes without a new registration, for example while the wallet is locked. */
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
