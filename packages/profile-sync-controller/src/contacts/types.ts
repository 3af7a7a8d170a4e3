import type { TraceFunction } from '@nembra/controller-host';
import type {
  UserStorageControllerMessenger,
  UserStorageControllerMethods,
  UserStorageControllerState,
} from '../userStorage/types';

/** What contact syncing needs of the controller that it belongs to. */
export type ContactSyncingHost = UserStorageControllerMethods & {
  readonly state: UserStorageControllerState;
  readonly contactWork: ContactWork;
  setContactSyncingInProgress(isInProgress: boolean): void;
  /** By storage key: when each was deleted, or nothing for one that is there again. */
  noteDeletedContacts(deletions: Record<string, number | undefined>): void;
};

/** What is under way between the address book and its copy. */
export type ContactWork = {
  /** The address book is changing because of the copy, not by its user. */
  isApplying: boolean;
  /** The user has changed a contact while everything was being compared. */
  hasMissedChange: boolean;
  /** Counts the wallets that were forgotten: what was begun for one may not reach the next. */
  era: number;
  running: Promise<void> | undefined;
  /** The last write of each contact, by storage key. */
  writes: Map<string, Promise<void>>;
};

export type ContactSyncingOptions = {
  getMessenger(): UserStorageControllerMessenger;
  getUserStorageControllerInstance(): ContactSyncingHost;
  trace?: TraceFunction;
};

export type ContactSyncingCallbacks = {
  onContactUpdated(): void;
  onContactDeleted(): void;
  onContactSyncErroneousSituation(description: string, extra?: Record<string, unknown>): void;
};
