/*
 * Declares the state, options and messenger contract of the user storage controller. The feature
 * type is derived from the feature constants, and the method signatures are turned into messenger
 * actions, so that other controllers can call them by name. The messenger type joins these with
 * the actions and events of the controllers that this one depends on.
 */
import type { AddressBookControllerActions, AddressBookControllerEvents } from '@nembra/address-book-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  FetchFunction,
  Messenger,
  TraceFunction,
} from '@nembra/controller-host';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import type { AuthenticationControllerActions } from '../authentication/types';

export const BACKUPANDSYNC_FEATURES = {
  main: 'main',
  accountSyncing: 'accountSyncing',
  contactSyncing: 'contactSyncing',
} as const;
export type BackupAndSyncFeature = (typeof BACKUPANDSYNC_FEATURES)[keyof typeof BACKUPANDSYNC_FEATURES];

/**
 * The controller's `metadata` decides separately which fields are persisted and logged, so a new
 * field needs an entry there and a default.
 */
export type UserStorageControllerState = {
  isBackupAndSyncEnabled: boolean;
  /**
   * True from the start of a switch change until it has succeeded or failed, sign-in included.
   */
  isBackupAndSyncUpdateLoading: boolean;
  isAccountSyncingEnabled: boolean;
  isContactSyncingEnabled: boolean;
  isContactSyncingInProgress: boolean;
  /**
   * The times of deleted contacts, by storage key. They are kept until the deletion can be stored, and prevent that an
   * older copy of a contact comes back.
   */
  deletedContacts: Record<string, number>;
};

/** The platform's cryptography that protects the entries. */
export type StorageCrypto = {
  randomBytes(length: number): Uint8Array;
  /**
   * Slow on purpose. Another salt or parameter yields another key, which does not open entries
   * sealed with the earlier one.
   */
  deriveKeyScrypt(input: {
    password: Uint8Array;
    salt: Uint8Array;
    cost: number;
    blockSize: number;
    lengthBytes: number;
  }): Promise<Uint8Array>;
  encryptAesGcm(input: AesGcmInput): Promise<Uint8Array>;
  /**
   * Must reject when the key, the data or `additionalData` does not match; the controller leaves
   * out changed entries on this basis.
   */
  decryptAesGcm(input: AesGcmInput): Promise<Uint8Array>;
};
/**
 * An `iv` must not be used twice with the same key. `additionalData` is authenticated but not
 * encrypted, and decryption needs the same bytes again.
 */
type AesGcmInput = { key: Uint8Array; iv: Uint8Array; data: Uint8Array; additionalData: Uint8Array };

export type ContactSyncingConfig = {
  onContactUpdated?(profileId: string): void;
  onContactDeleted?(profileId: string): void;
  onContactSyncErroneousSituation?(profileId: string, description: string, extra?: Record<string, unknown>): void;
};

export type UserStorageControllerOptions = {
  messenger: UserStorageControllerMessenger;
  /**
   * Laid over the defaults, so a partial state is enough.
   */
  state?: Partial<UserStorageControllerState>;
  config: { userStorageUrl: string; contactSyncing?: ContactSyncingConfig };
  crypto: StorageCrypto;
  trace?: TraceFunction;
  fetchFunction?: FetchFunction;
};

/**
 * Paths have the form "<feature>.<key>". Each recovery phrase has its own storage; without an `entropySource`, the
 * first phrase's is used.
 */
export type UserStorageControllerMethods = {
  performGetStorage(path: string, entropySource?: string): Promise<string | null>;
  performGetStorageAllFeatureEntries(feature: string, entropySource?: string): Promise<string[] | null>;
  performSetStorage(path: string, value: string, entropySource?: string): Promise<void>;
  performBatchSetStorage(
    feature: string,
    entries: [key: string, value: string][],
    entropySource?: string,
  ): Promise<void>;
};

export type UserStorageControllerActions =
  | ControllerGetStateAction<'UserStorageController', UserStorageControllerState>
  | ActionsOf<'UserStorageController', UserStorageControllerMethods>;
export type UserStorageControllerEvents = ControllerStateChangeEvent<
  'UserStorageController',
  UserStorageControllerState
>;
export type UserStorageControllerMessenger = Messenger<
  'UserStorageController',
  | UserStorageControllerActions
  | AddressBookControllerActions
  | AuthenticationControllerActions
  | KeyringControllerActions
  | MoxelControllerActions,
  UserStorageControllerEvents | AddressBookControllerEvents | KeyringControllerEvents
>;
