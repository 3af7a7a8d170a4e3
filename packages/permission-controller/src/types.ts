import type { ApprovalControllerActions } from '@nembra/approval-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';

/** A limit on a permission of a dapp or Moxel. Delegations, which contracts enforce, have a `Caveat` of their own. */
export type Caveat<Type extends string = string, Value = unknown> = { type: Type; value: Value };

export type Permission = {
  id: string;
  /** The permission's name. */
  parentCapability: string;
  /** Whose it is. */
  invoker: string;
  caveats: Caveat[] | null;
  /** When it was granted, in milliseconds. */
  date: number;
};
export type Permissions = Record<string, Permission>;

export type PermissionSubject = { origin: string; permissions: Permissions };

export type PermissionControllerState = {
  /** Everybody who holds a permission, by origin. */
  subjects: Record<string, PermissionSubject>;
};

/** What is asked for or given, by the permission's name. */
export type RequestedPermissions = Record<string, { caveats?: Caveat[] | null }>;

export type PermissionRequestMetadata = {
  /** Absent while the request is being made. */
  id?: string;
  origin?: string;
  /** The request came through the page's Ethereum provider, and not through the multichain interface. */
  isEip1193Request?: boolean;
  /** Adds to what the site has already; `permissions` then holds both. */
  isIncremental?: boolean;
  pageMeta?: Json;
  [detail: string]: Json | undefined;
};

/** The data of a "wallet_requestPermissions" approval, and what a screen answers it with. */
export type PermissionsRequest = {
  metadata: PermissionRequestMetadata & { id: string; origin: string };
  permissions: RequestedPermissions;
  /** Of an incremental request: what alone is new. */
  added?: RequestedPermissions;
};

export type Subject = { origin: string };
export type PermissionsGrant = {
  subject: Subject;
  approvedPermissions: RequestedPermissions;
  /** False to take away all that is not named. */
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
  /** None of another type may be attached. */
  allowedCaveats?: readonly string[] | null;
  /** Who may hold it; anybody when absent. */
  subjectTypes?: readonly SubjectType[];
  /** Fails for a permission that must not be granted. */
  validator?(permission: Permission, origin: string, target: string): void;
};
export type PermissionSpecification =
  | (SpecificationBase & {
      permissionType: typeof PermissionType.Endowment;
      /** What the holder's surroundings gain. */
      endowmentGetter(options: { origin: string; permission: Permission }): unknown;
    })
  | (SpecificationBase & {
      permissionType: typeof PermissionType.RestrictedMethod;
      methodImplementation: RestrictedMethod;
    });

export type CaveatSpecification = {
  type: string;
  /** Fails for a value of the wrong form. */
  validator?(caveat: Caveat, origin?: string, target?: string): void;
  /** Fails for a value that gives what the wallet does not have. What was granted before is not doubted again. */
  grantValidator?(caveat: Caveat, previous: Caveat | undefined): void;
  /** Wraps a restricted method so that the caveat holds whenever it runs. */
  decorator?(method: RestrictedMethod, caveat: Caveat): RestrictedMethod;
  /** Adds what is asked for to what is held. Without one the new value takes the place of the old. */
  merger?(held: unknown, added: unknown): unknown;
};

export type PermissionControllerMethods = {
  hasPermission(origin: string, name: string): boolean;
  /** Whether the origin holds any permission. */
  hasPermissions(origin: string): boolean;
  getPermission(origin: string, name: string): Permission | undefined;
  /** By name; nothing for an origin without any. */
  getPermissions(origin: string): Permissions | undefined;
  /** The origins that hold a permission. */
  getSubjectNames(): string[];
  /** Fails with `PermissionDoesNotExistError` when the origin lacks the permission. */
  getCaveat(origin: string, name: string, caveatType: string): Caveat | undefined;
  /** Replaces the caveat's value. */
  updateCaveat(origin: string, name: string, caveatType: string, value: unknown): void;
  /** Gives permissions without asking. */
  grantPermissions(grant: PermissionsGrant): Permissions;
  /** Adds to what is held, without asking. */
  grantPermissionsIncremental(grant: PermissionsGrant): Permissions;
  /** Asks the user, and fails when they say no. Gives what the origin then holds of it. */
  requestPermissions(
    subject: Subject,
    requested: RequestedPermissions,
    options?: { metadata?: PermissionRequestMetadata },
  ): Promise<[granted: Permissions, metadata: PermissionsRequest['metadata']]>;
  /** Asks the user to add to what is held. */
  requestPermissionsIncremental(
    subject: Subject,
    requested: RequestedPermissions,
    options?: { metadata?: PermissionRequestMetadata },
  ): Promise<[granted: Permissions, metadata: PermissionsRequest['metadata']]>;
  /** The user's answer. Fails, and leaves the request open, when it cannot be granted. */
  acceptPermissionsRequest(request: PermissionsRequest): Promise<void>;
  rejectPermissionsRequest(id: string): Promise<void>;
  /** Fails when the origin lacks it. */
  revokePermission(origin: string, name: string): void;
  /** Fails when an origin lacks one of them; then none is taken. */
  revokePermissions(namesByOrigin: Record<string, string[]>): void;
  revokeAllPermissions(origin: string): void;
  /** What a permission adds to its holder's surroundings; nothing when it is not held. */
  getEndowments(origin: string, name: string, requestData?: unknown): unknown;
  /** Runs a method for an origin that holds its permission, within its caveats. */
  executeRestrictedMethod(origin: string, name: string, params?: unknown): Promise<unknown>;
  /** Drops every permission. */
  clearState(): void;
};

export type PermissionControllerActions =
  | ControllerGetStateAction<'PermissionController', PermissionControllerState>
  | ActionsOf<'PermissionController', PermissionControllerMethods>;
export type PermissionControllerEvents = ControllerStateChangeEvent<'PermissionController', PermissionControllerState>;

/** Its own names, and those of others that it uses. */
export type PermissionControllerMessenger = Messenger<
  'PermissionController',
  PermissionControllerActions | ApprovalControllerActions | SubjectMetadataControllerActions,
  PermissionControllerEvents
>;

/** How somebody who asks for permissions presents themselves. Only `origin` can be relied on. */
export type SubjectMetadata = {
  origin: string;
  subjectType: SubjectType | null;
  name: string | null;
  iconUrl: string | null;
  extensionId: string | null;
  /** Of a Moxel. */
  svgIcon?: string | null;
  version?: string;
};

export type SubjectMetadataControllerState = { subjectMetadata: Record<string, SubjectMetadata> };

export type SubjectMetadataControllerMethods = {
  getSubjectMetadata(origin: string): SubjectMetadata | undefined;
  addSubjectMetadata(metadata: Partial<SubjectMetadata> & { origin: string }): void;
  /** Forgets those who hold no permission. */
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

/** Its own names, and those of others that it uses. */
export type SubjectMetadataControllerMessenger = Messenger<
  'SubjectMetadataController',
  SubjectMetadataControllerActions | PermissionControllerActions,
  SubjectMetadataControllerEvents
>;
