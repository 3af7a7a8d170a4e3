import type { AuthenticatedUserStorageServiceActions } from '@nembra/authenticated-user-storage';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  FetchFunction,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import type { NotificationServicesPushControllerActions, NotificationServicesPushControllerEvents } from './push/types';
import type { ProcessedNotification, RawNotification } from './records/types';

export type NotificationServicesControllerState = {
  isCheckingAccountsPresence: boolean;
  isFeatureAnnouncementsEnabled: boolean;
  isFetchingNembraNotifications: boolean;
  /** The user has switched notifications on at least once. */
  isNembraNotificationsFeatureSeen: boolean;
  isNotificationServicesEnabled: boolean;
  isUpdatingNembraNotifications: boolean;
  /** The accounts whose setting is being changed. */
  isUpdatingNembraNotificationsAccount: string[];
  /** Newest first. */
  nembraNotificationsList: ProcessedNotification[];
  /** Announcements and Moxel notifications that were read on this phone. For the others, the service stores it. */
  nembraNotificationsReadList: string[];
  /** The accounts whose notifications were already set up. */
  subscriptionAccountsSeen: string[];
  /** The user wants notifications in the app but no pushes, so a restart must not register the phone again. */
  isPushSwitchedOff: boolean;
};

export type EnableOptions = {
  hasMarketingConsent?: boolean;
  productAnnouncementEnabled?: boolean;
  /** Defaults to true. */
  registerPushNotifications?: boolean;
};

/** The fields that marking a notification as read needs. */
export type MarkableNotification = Pick<ProcessedNotification, 'id' | 'type' | 'isRead'>;

export type NotificationServicesEnvironment = {
  featureAnnouncements: { platform: string; accessToken: string; spaceId: string; platformVersion: string };
  locale(): string;
  notificationsUrl: string;
  contentUrl: string;
  fetchFunction?: FetchFunction;
};

export type NotificationServicesControllerMethods = {
  /** Registers push for the accounts with notifications. Never throws. */
  enablePushNotifications(): Promise<void>;
  /** Removes this phone's registration; notifications in the app stay on. */
  disablePushNotifications(): Promise<void>;
  /** Registers push again if the user wants pushes. */
  renewPushRegistration(): Promise<void>;
  /** Returns for each address, as it was passed, whether notifications are on. */
  checkAccountsPresence(addresses: string[]): Promise<Record<string, boolean>>;
  setFeatureAnnouncementsEnabled(enabled: boolean): void;
  createOnChainTriggers(options?: EnableOptions): Promise<void>;
  /** Signs in if necessary, and switches notifications on. */
  enableNembraNotifications(options?: EnableOptions): Promise<void>;
  disableNotificationServices(): Promise<void>;
  enableAccounts(addresses: string[]): Promise<void>;
  disableAccounts(addresses: string[]): Promise<void>;
  /** Only for notifications that no service stores. */
  deleteNotificationById(id: string): Promise<void>;
  markNembraNotificationsAsRead(notifications: MarkableNotification[]): Promise<void>;
  /** Adds a notification at the top of the list, for example from a Moxel. */
  updateNembraNotificationsList(raw: RawNotification): Promise<void>;
  /** Throws when a source did not answer; its old entries stay. */
  fetchAndUpdateNembraNotifications(): Promise<void>;
};

export type NotificationServicesControllerActions =
  | ControllerGetStateAction<'NotificationServicesController', NotificationServicesControllerState>
  | ActionsOf<'NotificationServicesController', NotificationServicesControllerMethods>;
export type NotificationServicesControllerEvents =
  | ControllerStateChangeEvent<'NotificationServicesController', NotificationServicesControllerState>
  | EventsOf<
      'NotificationServicesController',
      {
        notificationsListUpdated: [notifications: ProcessedNotification[]];
        markNotificationsAsRead: [notifications: ProcessedNotification[]];
      }
    >;
export type NotificationServicesControllerMessenger = Messenger<
  'NotificationServicesController',
  | NotificationServicesControllerActions
  | KeyringControllerActions
  | AuthenticationControllerActions
  | AuthenticatedUserStorageServiceActions
  | NotificationServicesPushControllerActions,
  NotificationServicesControllerEvents | KeyringControllerEvents | NotificationServicesPushControllerEvents
>;
