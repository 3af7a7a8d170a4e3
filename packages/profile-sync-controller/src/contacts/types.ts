import type { TraceFunction } from '@nembra/controller-host';
import type {
  UserStorageControllerMessenger,
  UserStorageControllerMethods,
  UserStorageControllerState,
} from '../userStorage/types';

/** The parts of the user storage controller that contact syncing needs. */
export type ContactSyncingHost = UserStorageControllerMethods & {
  readonly state: UserStorageControllerState;
  readonly contactWork: ContactWork;
  setContactSyncingInProgress(isInProgress: boolean): void;
  /** The time of each deletion by storage key; undefined if the contact was added again. */
  noteDeletedContacts(deletions: Record<string, number | undefined>): void;
};

/** The running work between the address book and its copy. */
export type ContactWork = {
  /** The address book is being changed by a sync, not by the user. */
  isApplying: boolean;
  /** The user has changed a contact during a sync. */
  hasMissedChange: boolean;
  /** Counts deleted wallets: work that started for one must not affect the next. */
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
