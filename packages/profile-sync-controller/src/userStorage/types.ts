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

export type UserStorageControllerState = {
  isBackupAndSyncEnabled: boolean;
  isBackupAndSyncUpdateLoading: boolean;
  isAccountSyncingEnabled: boolean;
  isContactSyncingEnabled: boolean;
  isContactSyncingInProgress: boolean;
  /**
   * When contacts were deleted, by their storage key: they wait here until the deletion can be stored, and an older copy
   * of a contact cannot come back later.
   */
  deletedContacts: Record<string, number>;
};

/** What protects the entries, as the platform offers it. */
export type StorageCrypto = {
  randomBytes(length: number): Uint8Array;
  deriveKeyScrypt(input: {
    password: Uint8Array;
    salt: Uint8Array;
    cost: number;
    blockSize: number;
    lengthBytes: number;
  }): Promise<Uint8Array>;
  encryptAesGcm(input: AesGcmInput): Promise<Uint8Array>;
  decryptAesGcm(input: AesGcmInput): Promise<Uint8Array>;
};
type AesGcmInput = { key: Uint8Array; iv: Uint8Array; data: Uint8Array; additionalData: Uint8Array };

export type ContactSyncingConfig = {
  onContactUpdated?(profileId: string): void;
  onContactDeleted?(profileId: string): void;
  onContactSyncErroneousSituation?(profileId: string, description: string, extra?: Record<string, unknown>): void;
};

export type UserStorageControllerOptions = {
  messenger: UserStorageControllerMessenger;
  state?: Partial<UserStorageControllerState>;
  config: { userStorageUrl: string; contactSyncing?: ContactSyncingConfig };
  crypto: StorageCrypto;
  trace?: TraceFunction;
  fetchFunction?: FetchFunction;
};

/** Paths are "<feature>.<key>". Each recovery phrase has a storage of its own; without one the first's is meant. */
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
