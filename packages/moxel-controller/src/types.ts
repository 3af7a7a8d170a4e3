import type { AnalyticsControllerActions } from '@nembra/analytics-controller';
import type { ApprovalControllerActions } from '@nembra/approval-controller';
import type { FetchFunction, Messenger } from '@nembra/controller-host';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type {
  ExecutionServiceActions,
  ExecutionServiceEvents,
  MoxelControllerActions,
  MoxelControllerEvents,
  MoxelControllerState,
  MoxelInterfaceControllerActions,
  MoxelManifest,
  MoxelRegistryControllerActions,
  MoxelRegistryControllerEvents,
} from '@nembra/moxel-utils';
import type { PermissionControllerActions, SubjectMetadataControllerActions } from '@nembra/permission-controller';
import type { StorageServiceActions } from '@nembra/storage-service';
import type { Encryptor } from '@nembra/vault-encryptor';
import type { LocationOptions, MoxelLocation } from './locations/types';

export type MoxelControllerMessenger = Messenger<
  'MoxelController',
  | MoxelControllerActions
  | AnalyticsControllerActions
  | ApprovalControllerActions
  | ExecutionServiceActions
  | KeyringControllerActions
  | MoxelInterfaceControllerActions
  | MoxelRegistryControllerActions
  | PermissionControllerActions
  | StorageServiceActions
  | SubjectMetadataControllerActions,
  MoxelControllerEvents | ExecutionServiceEvents | KeyringControllerEvents | MoxelRegistryControllerEvents
>;

/** Data for the sandbox and the screens. They are stored outside of the state. */
export type StoredFiles = {
  sourceCode: string;
  svgIcon?: string;
  /** `value` is Base64. */
  auxiliaryFiles: { path: string; value: string }[];
};

/** A Moxel that is part of the wallet. */
export type PreinstalledMoxel = {
  moxelId: string;
  manifest: MoxelManifest;
  localizationFiles?: { locale: string; messages: Record<string, { message: string }> }[];
  removable: boolean;
  hidden: boolean;
  hideMoxelBranding: boolean;
  /** Loads the files when they are first used. */
  loadFiles(): StoredFiles;
};

export type MoxelControllerOptions = {
  messenger: MoxelControllerMessenger;
  state?: Partial<MoxelControllerState>;
  controllerFlags: {
    autoUpdatePreinstalledMoxels: boolean;
    requireAllowlist: boolean;
    forcePreinstalledMoxels: boolean;
    rejectInvalidPlatformVersion: boolean;
  };
  getPlatformFlags(): { disableMoxels: boolean };
  /** Awaited before every use of the Moxel platform. */
  waitForPlatformReady(): Promise<void>;
  /** Resolves when the state is on disk. */
  flushState(): Promise<void>;
  /**
   * The time without requests after which a Moxel is stopped, in milliseconds. Without it Moxels are never stopped
   * for being idle.
   */
  idleLimit?: number;
  detectLocation(location: string, options: LocationOptions): MoxelLocation;
  fetchFunction?: FetchFunction;
  stateEncryptor: Encryptor;
  /** A copy of the primary phrase's seed, which is wiped after use. */
  getSeed(): Promise<Uint8Array>;
  endowmentPermissionNames: readonly string[];
  /** By permission name: the message when a Moxel requests a permission that no Moxel may have. */
  excludedPermissionMessages: Readonly<Record<string, string>>;
  /** Permissions that a Moxel may get without requesting them in its manifest. */
  dynamicPermissionNames: readonly string[];
  getAllowedKeyringMethods(origin: string): readonly string[];
  clientConfig: { type: string; version: string };
  preinstalledMoxels: readonly PreinstalledMoxel[];
  trackRequestFinish(moxelId: string, handler: string, success: boolean, origin: string): void;
};
