import type { ApprovalControllerActions } from '@nembra/approval-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';

/** A limit on a permission of a dapp or Moxel. Delegations, which contracts enforce, have their own `Caveat`. */
export type Caveat<Type extends string = string, Value = unknown> = { type: Type; value: Value };

export type Permission = {
  id: string;
  /** The permission's name. */
  parentCapability: string;
  /** The origin that has the permission. */
  invoker: string;
  caveats: Caveat[] | null;
  /** When it was granted, in milliseconds. */
  date: number;
};
export type Permissions = Record<string, Permission>;

export type PermissionSubject = { origin: string; permissions: Permissions };

export type PermissionControllerState = {
  /** All origins with permissions. */
  subjects: Record<string, PermissionSubject>;
};

/** Requested or granted permissions, by name. */
export type RequestedPermissions = Record<string, { caveats?: Caveat[] | null }>;

export type PermissionRequestMetadata = {
  /** Absent while the request is being created. */
  id?: string;
  origin?: string;
  /** The request came through the page's Ethereum provider instead of the multichain interface. */
  isEip1193Request?: boolean;
  /** The request adds to existing permissions; `permissions` then contains both. */
  isIncremental?: boolean;
  pageMeta?: Json;
  [detail: string]: Json | undefined;
};

/** The data of a "wallet_requestPermissions" approval. A screen answers with the same format. */
export type PermissionsRequest = {
  metadata: PermissionRequestMetadata & { id: string; origin: string };
  permissions: RequestedPermissions;
  /** Only for an incremental request: the new permissions alone. */
  added?: RequestedPermissions;
};

export type Subject = { origin: string };
export type PermissionsGrant = {
  subject: Subject;
  approvedPermissions: RequestedPermissions;
  /** False removes all permissions that are not named. */
  preserveExistingPermissions?: boolean;
  requestData?: Record<string, unknown>;
};

export const PermissionType = { Endowment: 'Endowment', RestrictedMethod: 'RestrictedMethod' } as const;
export const SubjectType = {
  Website: 'website',
  Moxel: 'moxel',
  Internal: 'internal',
  Unknown: 'unknown',
} as const;
export type SubjectType = (typeof SubjectType)[keyof typeof SubjectType];

export type RestrictedMethodRequest = { method: string; params?: unknown; context: { origin: string } };
export type RestrictedMethod = (request: RestrictedMethodRequest) => unknown;

type SpecificationBase = {
  targetName: string;
  /** Caveats of other types are refused. */
  allowedCaveats?: readonly string[] | null;
  /** Who can have the permission; everyone if absent. */
  subjectTypes?: readonly SubjectType[];
  /** Throws if the permission must not be granted. */
  validator?(permission: Permission, origin: string, target: string): void;
};
export type PermissionSpecification =
  | (SpecificationBase & {
      permissionType: typeof PermissionType.Endowment;
      /** What the holder's code can additionally use. */
      endowmentGetter(options: { origin: string; permission: Permission }): unknown;
    })
  | (SpecificationBase & {
      permissionType: typeof PermissionType.RestrictedMethod;
      methodImplementation: RestrictedMethod;
    });

export type CaveatSpecification = {
  type: string;
  /** Throws for a value with an invalid format. */
  validator?(caveat: Caveat, origin?: string, target?: string): void;
  /** Throws for a value that the wallet does not have, such as an unknown account. It is called only for new grants. */
  grantValidator?(caveat: Caveat, previous: Caveat | undefined): void;
  /** Wraps a restricted method, so that the caveat applies to every call. */
  decorator?(method: RestrictedMethod, caveat: Caveat): RestrictedMethod;
  /** Merges the requested value into the existing one. If absent, the new value replaces it. */
  merger?(held: unknown, added: unknown): unknown;
};

export type PermissionControllerMethods = {
  hasPermission(origin: string, name: string): boolean;
  /** Whether the origin has any permission. */
  hasPermissions(origin: string): boolean;
  getPermission(origin: string, name: string): Permission | undefined;
  /** By name; undefined for an origin without permissions. */
  getPermissions(origin: string): Permissions | undefined;
  /** The origins with permissions. */
  getSubjectNames(): string[];
  /** Throws `PermissionDoesNotExistError` if the origin does not have the permission. */
  getCaveat(origin: string, name: string, caveatType: string): Caveat | undefined;
  /** Replaces the caveat's value. */
  updateCaveat(origin: string, name: string, caveatType: string, value: unknown): void;
  /** Grants permissions without asking the user. */
  grantPermissions(grant: PermissionsGrant): Permissions;
  /** Adds to existing permissions without asking the user. */
  grantPermissionsIncremental(grant: PermissionsGrant): Permissions;
  /** Asks the user, and throws if they decline. Returns the requested permissions that the origin then has. */
  requestPermissions(
    subject: Subject,
    requested: RequestedPermissions,
    options?: { metadata?: PermissionRequestMetadata },
  ): Promise<[granted: Permissions, metadata: PermissionsRequest['metadata']]>;
  /** Asks the user to add to existing permissions. */
  requestPermissionsIncremental(
    subject: Subject,
    requested: RequestedPermissions,
    options?: { metadata?: PermissionRequestMetadata },
  ): Promise<[granted: Permissions, metadata: PermissionsRequest['metadata']]>;
  /** The user's answer. If it cannot be granted, this throws and the request stays open. */
  acceptPermissionsRequest(request: PermissionsRequest): Promise<void>;
  rejectPermissionsRequest(id: string): Promise<void>;
  /** Throws if the origin does not have the permission. */
  revokePermission(origin: string, name: string): void;
  /** Throws if an origin lacks one of the permissions; then none is revoked. */
  revokePermissions(namesByOrigin: Record<string, string[]>): void;
  revokeAllPermissions(origin: string): void;
  /** What a permission lets its holder's code use; undefined without the permission. */
  getEndowments(origin: string, name: string, requestData?: unknown): unknown;
  /** Runs a method for an origin that has its permission, within the caveats. */
  executeRestrictedMethod(origin: string, name: string, params?: unknown): Promise<unknown>;
  /** Removes all permissions. */
  clearState(): void;
};

export type PermissionControllerActions =
  | ControllerGetStateAction<'PermissionController', PermissionControllerState>
  | ActionsOf<'PermissionController', PermissionControllerMethods>;
export type PermissionControllerEvents = ControllerStateChangeEvent<'PermissionController', PermissionControllerState>;

/** The controller's own actions and events, and those that it uses. */
export type PermissionControllerMessenger = Messenger<
  'PermissionController',
  PermissionControllerActions | ApprovalControllerActions | SubjectMetadataControllerActions,
  PermissionControllerEvents
>;

/** How a site or Moxel describes itself. Only `origin` is verified. */
export type SubjectMetadata = {
  origin: string;
  subjectType: SubjectType | null;
  name: string | null;
  iconUrl: string | null;
  extensionId: string | null;
  /** Only for a Moxel. */
  svgIcon?: string | null;
  version?: string;
};

export type SubjectMetadataControllerState = { subjectMetadata: Record<string, SubjectMetadata> };

export type SubjectMetadataControllerMethods = {
  getSubjectMetadata(origin: string): SubjectMetadata | undefined;
  addSubjectMetadata(metadata: Partial<SubjectMetadata> & { origin: string }): void;
  /** Forgets origins without permissions. */
  trimMetadataState(): void;
  clearState(): void;
};

export type SubjectMetadataControllerActions =
  | ControllerGetStateAction<'SubjectMetadataController', SubjectMetadataControllerState>
  | ActionsOf<'SubjectMetadataController', SubjectMetadataControllerMethods>;
export type SubjectMetadataControllerEvents = ControllerStateChangeEvent<
  'SubjectMetadataController',
  SubjectMetadataControllerState
>;

/** The controller's own actions and events, and those that it uses. */
export type SubjectMetadataControllerMessenger = Messenger<
  'SubjectMetadataController',
  SubjectMetadataControllerActions | PermissionControllerActions,
  SubjectMetadataControllerEvents
>;
