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
  /** The accounts whose switch is being changed. */
  isUpdatingNembraNotificationsAccount: string[];
  /** The newest first. */
  nembraNotificationsList: ProcessedNotification[];
  /** Announcements and notifications of Moxels that were read on this phone. The service keeps the others. */
  nembraNotificationsReadList: string[];
  /** The accounts of the keyrings that have been dealt with. */
  subscriptionAccountsSeen: string[];
  /** The user wants notifications in the app, but no pushes: a restart must not register the phone again. */
  isPushSwitchedOff: boolean;
};

export type EnableOptions = {
  hasMarketingConsent?: boolean;
  productAnnouncementEnabled?: boolean;
  /** Absent means yes. */
  registerPushNotifications?: boolean;
};

/** What is needed of a notification to mark it read. */
export type MarkableNotification = Pick<ProcessedNotification, 'id' | 'type' | 'isRead'>;

export type NotificationServicesEnvironment = {
  featureAnnouncements: { platform: string; accessToken: string; spaceId: string; platformVersion: string };
  locale(): string;
  notificationsUrl: string;
  contentUrl: string;
  fetchFunction?: FetchFunction;
};

export type NotificationServicesControllerMethods = {
  /** Registers push for the accounts that notify. Never fails. */
  enablePushNotifications(): Promise<void>;
  /** Takes this phone's registration back; the list in the app stays on. */
  disablePushNotifications(): Promise<void>;
  /** The same for a user who wants pushes, and nothing for any other. */
  renewPushRegistration(): Promise<void>;
  /** By address, as it was given: whether the account notifies. */
  checkAccountsPresence(addresses: string[]): Promise<Record<string, boolean>>;
  setFeatureAnnouncementsEnabled(enabled: boolean): void;
  createOnChainTriggers(options?: EnableOptions): Promise<void>;
  /** Signs in if need be, and switches notifications on. */
  enableNembraNotifications(options?: EnableOptions): Promise<void>;
  disableNotificationServices(): Promise<void>;
  enableAccounts(addresses: string[]): Promise<void>;
  disableAccounts(addresses: string[]): Promise<void>;
  /** Only for those that no service keeps. */
  deleteNotificationById(id: string): Promise<void>;
  markNembraNotificationsAsRead(notifications: MarkableNotification[]): Promise<void>;
  /** Puts one at the head of the list, as when a Moxel has raised it. */
  updateNembraNotificationsList(raw: RawNotification): Promise<void>;
  /** Fails when a source could not be asked; its old entries stay. */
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
