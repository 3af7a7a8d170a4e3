import type { Json } from '@nembra/primitives';
import type { HandlerType } from './handlers';

// These values are stored on phones: add new ones, but never change one.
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

/**
 * The permissions that a Moxel requests, by name. The format of each value depends on the permission; `{}` has no
 * options.
 */
export type InitialPermissions = Record<string, Record<string, Json> | Json[]>;
/** The origins that are connected to a Moxel after its installation. */
export type InitialConnections = Record<string, Record<string, Json>>;

/** The stored form of "moxel.manifest.json". Its texts can contain "{{ key }}" from the localisation files. */
export type MoxelManifest = {
  version: string;
  proposedName: string;
  description: string;
  /** The minimum version of the Moxel platform. */
  platformVersion?: string;
  source: {
    /** The Base64 checksum of all the Moxel's files. */
    shasum: string;
    /** Paths in the package. */
    main: string;
    icon?: string;
    files?: string[];
    locales?: string[];
  };
  initialPermissions: InitialPermissions;
  initialConnections?: InitialConnections;
};

/** The texts for one language. */
export type LocalizationFile = { locale: string; messages: Record<string, { message: string }> };

/** An installed Moxel. Its code, icon and static files are stored outside the state. */
export type MoxelRecord = {
  id: string;
  version: string;
  manifest: MoxelManifest;
  status: MoxelStatus;
  enabled: boolean;
  blocked: boolean;
  blockInformation?: BlockReason;
  /** Only for a blocked Moxel: whether it was enabled before. */
  wasEnabled?: boolean;
  /** Whether it is part of the wallet's build. */
  preinstalled: boolean;
  hidden: boolean;
  hideMoxelBranding: boolean;
  removable: boolean;
  initialPermissions: InitialPermissions;
  initialConnections?: InitialConnections;
  localizationFiles?: LocalizationFile[];
  /** The paths of the static files that "MoxelController:getMoxelFile" returns. */
  auxiliaryFiles: { path: string }[];
};

export type MoxelSummary = Pick<
  MoxelRecord,
  'id' | 'version' | 'status' | 'enabled' | 'blocked' | 'preinstalled' | 'hidden' | 'initialPermissions'
> & { proposedName: string };

export type BlockReason = { explanation?: string; infoUrl?: string };

/** The options for one Moxel in a request for "wallet_moxel". `version` is a range. */
export type MoxelRequestOptions = { version?: string };
export type RequestedMoxels = Record<string, MoxelRequestOptions>;

/** A request to a Moxel's handler. Callers may leave out `id` and `jsonrpc`. */
export type MoxelJsonRpcRequest = {
  jsonrpc?: '2.0';
  id?: string | number | null;
  method: string;
  params?: Json;
};

export type MoxelRpcRequest = {
  moxelId: string;
  /** The requesting origin; `ORIGIN_NEMBRA` for the wallet itself. */
  origin: string;
  handler: HandlerType;
  request: MoxelJsonRpcRequest;
};

export const AuxiliaryFileEncoding = { Base64: 'base64', Hex: 'hex', Utf8: 'utf8' } as const;
export type AuxiliaryFileEncoding = (typeof AuxiliaryFileEncoding)[keyof typeof AuxiliaryFileEncoding];

export const MoxelRegistryStatus = { Unverified: 0, Blocked: 1, Verified: 2, Unavailable: 3 } as const;
export type MoxelRegistryStatus = (typeof MoxelRegistryStatus)[keyof typeof MoxelRegistryStatus];
