/*
 * Describes what the permissions controller stores, accepts and exchanges over the messenger. The
 * method type feeds the action union, which feeds the messenger type, so a signature changed there
 * also changes what messenger clients may call. A grant carries its identifier as `context`, while
 * revocations name the same value `permissionContext`.
 */
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { Caveat } from '@nembra/delegation-controller';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import type { Hex, Json } from '@nembra/primitives';
import type { DecodedPermission, PermissionType } from './types';

/** A permission as the provider returns it. Only its context is read here. */
export type StoredPermission = { permissionResponse: { context: Hex; [detail: string]: Json }; [detail: string]: Json };
export type PermissionRecord = StoredPermission & { status: string };
export type PendingRevocation = { id: string; permissionContext: Hex };

export type VantroPermissionsControllerState = {
  grantedPermissions: PermissionRecord[];
  /** In milliseconds; -1 before the first fetch. */
  lastSyncedTimestamp: number;
  pendingRevocations: PendingRevocation[];
};

export type RevocationParams = { permissionContext: Hex; [detail: string]: Json };

/**
 * The two origins have different roles. In the tests the outer `origin` is the provider's Moxel
 * id, and another value there is refused, while `metadata.origin` is the site that the permission
 * is for.
 */
export type DecodePermissionRequest = {
  origin: string;
  chainId: Hex;
  delegation: { caveats: Caveat[]; delegator: Hex; delegate: Hex; authority: Hex };
  /** The reason for the request, and its origin. */
  metadata: { justification: string; origin: string };
};

export type VantroPermissionsControllerMethods = {
  initialize(): Promise<void>;
  fetchAndUpdateVantroPermissions(): Promise<void>;
  /**
   * Synchronous, so a failure is thrown directly and does not arrive as a rejected promise.
   */
  decodePermissionFromPermissionContextForOrigin(request: DecodePermissionRequest): DecodedPermission;
  submitRevocation(params: RevocationParams): Promise<void>;
  submitDirectRevocation(params: RevocationParams): Promise<void>;
  isPendingRevocation(permissionContext: Hex): boolean;
};

export type VantroPermissionsControllerActions =
  | ControllerGetStateAction<'VantroPermissionsController', VantroPermissionsControllerState>
  | ActionsOf<'VantroPermissionsController', VantroPermissionsControllerMethods>;
export type VantroPermissionsControllerEvents = ControllerStateChangeEvent<
  'VantroPermissionsController',
  VantroPermissionsControllerState
>;
/**
 * The Moxel actions belong in this union because `requestMoxel` calls
 * `MoxelController:handleRequest` through this messenger; without them that call would not
 * type-check.
 */
export type VantroPermissionsControllerMessenger = Messenger<
  'VantroPermissionsController',
  VantroPermissionsControllerActions | MoxelControllerActions,
  VantroPermissionsControllerEvents
>;

export type VantroPermissionsControllerConfig = {
  supportedPermissionTypes: PermissionType[];
  vantroPermissionsProviderMoxelId?: string;
  /** The maximum age of the list, in milliseconds. */
  maxSyncIntervalMs?: number;
};
