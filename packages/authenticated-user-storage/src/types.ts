/*
 * Defines the documents that the storage service handles and the messages through which other code
 * reaches it. The type of the methods is the base: the class implements it, and the messenger's
 * actions are derived from it.
 */
import type { ActionsOf, DataServiceInvalidateQueriesAction, Messenger } from '@nembra/controller-host';
import type { Delegation } from '@nembra/delegation-controller';
import type { Json } from '@nembra/primitives';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';

/**
 * Used as a value in the constructor and through typeof in the messenger types, so both carry the
 * same name.
 */
export const serviceName = 'AuthenticatedUserStorageService';

/** The channels on which a feature sends notifications. */
export type NotificationChannels = { pushNotificationsEnabled: boolean; inAppNotificationsEnabled: boolean };

/**
 * Both keys need a testnet and a mainnet list, even if it is empty; the schema refuses a part that
 * is missing.
 */
type WatchlistMarkets = Record<'hyperliquid' | 'myx', Record<'testnet' | 'mainnet', string[]>>;

/** One document for each user. It also has a section for each other feature with notifications. */
export type NotificationPreferences = {
  walletActivity: { accounts: { address: string; enabled: boolean }[] } & Partial<NotificationChannels>;
  perps?: { watchlistMarkets?: WatchlistMarkets } & Partial<NotificationChannels>;
  /**
   * Sections not named above have the type unknown, so check them before use. Carry them over when
   * changing the document, since a section left out of the result is gone after the write.
   */
  [section: string]: unknown;
};

export type AssetsWatchlist = { assets: string[]; version: 1 };

/**
 * The signature inside signedDelegation is what identifies an entry when it is revoked.
 */
export type StoredDelegation = { signedDelegation: Delegation; metadata?: Record<string, Json> };

/** Changes a document, which may not exist yet. The result is stored; without a result nothing is stored. */
export type DocumentChange<Document> = (
  document: Document | null,
) => Document | undefined | Promise<Document | undefined>;

/**
 * put and set replace the stored document without reading it, while the change methods build on
 * it. A clientType only ends up in a request header.
 */
export type AuthenticatedUserStorageServiceMethods = {
  listDelegations(): Promise<StoredDelegation[]>;
  createDelegation(delegation: StoredDelegation, clientType?: string): Promise<void>;
  revokeDelegation(delegation: StoredDelegation, clientType?: string): Promise<void>;
  getNotificationPreferences(): Promise<NotificationPreferences | null>;
  putNotificationPreferences(preferences: NotificationPreferences, clientType?: string): Promise<void>;
  getAssetsWatchlist(): Promise<AssetsWatchlist | null>;
  setAssetsWatchlist(watchlist: AssetsWatchlist, clientType?: string): Promise<void>;
  changeNotificationPreferences(change: DocumentChange<NotificationPreferences>, clientType?: string): Promise<void>;
  changeAssetsWatchlist(change: DocumentChange<AssetsWatchlist>, clientType?: string): Promise<void>;
};

export type AuthenticatedUserStorageServiceActions =
  | ActionsOf<typeof serviceName, AuthenticatedUserStorageServiceMethods>
  | DataServiceInvalidateQueriesAction<typeof serviceName>;
/**
 * Includes the authentication controller's actions because the service calls one of them for its
 * bearer token.
 */
export type AuthenticatedUserStorageServiceMessenger = Messenger<
  typeof serviceName,
  AuthenticatedUserStorageServiceActions | AuthenticationControllerActions
>;
