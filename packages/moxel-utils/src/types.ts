import type { Json } from '@nembra/primitives';
import type { HandlerType } from './handlers';

// Stored on people's phones: add, never change.
export const MoxelStatus = {
  Installing: 'installing',
  Updating: 'updating',
  Running: 'running',
  Stopped: 'stopped',
  Crashed: 'crashed',
} as const;
export type MoxelStatus = (typeof MoxelStatus)[keyof typeof MoxelStatus];

export const MoxelStatusEvents = { Start: 'start', Stop: 'stop', Crash: 'crash', Update: 'update' } as const;
export type MoxelStatusEvents = (typeof MoxelStatusEvents)[keyof typeof MoxelStatusEvents];

/** What a Moxel asks for, by the permission's name. Each permission says what its value may hold; `{}` is nothing more. */
export type InitialPermissions = Record<string, Record<string, Json> | Json[]>;
/** The origins that are connected to a Moxel once it is installed. */
export type InitialConnections = Record<string, Record<string, Json>>;

/** "moxel.manifest.json", as the wallet keeps it. Texts may hold "{{ key }}" of the localisation files. */
export type MoxelManifest = {
  version: string;
  proposedName: string;
  description: string;
  /** The least version of the Moxel platform that it runs on. */
  platformVersion?: string;
  source: {
    /** Base64, over all files of the Moxel. */
    shasum: string;
    /** Paths inside the package. */
    main: string;
    icon?: string;
    files?: string[];
    locales?: string[];
  };
  initialPermissions: InitialPermissions;
  initialConnections?: InitialConnections;
};

/** A file of texts for one language. */
export type LocalizationFile = { locale: string; messages: Record<string, { message: string }> };

/** One installed Moxel. Its code, icon and static files lie outside the state. */
export type MoxelRecord = {
  id: string;
  version: string;
  manifest: MoxelManifest;
  status: MoxelStatus;
  enabled: boolean;
  blocked: boolean;
  blockInformation?: BlockReason;
  /** Of a blocked one: whether it was enabled before. */
  wasEnabled?: boolean;
  /** Ships with the wallet. */
  preinstalled: boolean;
  hidden: boolean;
  hideMoxelBranding: boolean;
  removable: boolean;
  initialPermissions: InitialPermissions;
  initialConnections?: InitialConnections;
  localizationFiles?: LocalizationFile[];
  /** The paths of the static files that "MoxelController:getMoxelFile" gives. */
  auxiliaryFiles: { path: string }[];
};

export type MoxelSummary = Pick<
  MoxelRecord,
  'id' | 'version' | 'status' | 'enabled' | 'blocked' | 'preinstalled' | 'hidden' | 'initialPermissions'
> & { proposedName: string };

export type BlockReason = { explanation?: string; infoUrl?: string };

/** Options of one Moxel in a request for "wallet_moxel": `version` is a range. */
export type MoxelRequestOptions = { version?: string };
export type RequestedMoxels = Record<string, MoxelRequestOptions>;

/** What a handler of a Moxel is asked. Callers may leave `id` and `jsonrpc` out. */
export type MoxelJsonRpcRequest = {
  jsonrpc?: '2.0';
  id?: string | number | null;
  method: string;
  params?: Json;
};

export type MoxelRpcRequest = {
  moxelId: string;
  /** Who asks; `ORIGIN_NEMBRA` for the wallet itself. */
  origin: string;
  handler: HandlerType;
  request: MoxelJsonRpcRequest;
};

export const AuxiliaryFileEncoding = { Base64: 'base64', Hex: 'hex', Utf8: 'utf8' } as const;
export type AuxiliaryFileEncoding = (typeof AuxiliaryFileEncoding)[keyof typeof AuxiliaryFileEncoding];

export const MoxelRegistryStatus = { Unverified: 0, Blocked: 1, Verified: 2, Unavailable: 3 } as const;
export type MoxelRegistryStatus = (typeof MoxelRegistryStatus)[keyof typeof MoxelRegistryStatus];
