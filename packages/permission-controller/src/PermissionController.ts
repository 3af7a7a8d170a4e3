/*
 * Keeps, for each origin, the permissions it holds and the caveats that restrict them, and runs
 * restricted methods under those caveats. A request is checked, recorded in `#waiting` and sent to
 * the approval controller; accepting it builds and stores the permissions, and then the waiting
 * request returns them. Direct grants take the same build and write steps without the approval.
 * The specifications given at construction decide which names, subjects and caveats are valid.
 */
import { BaseController } from '@nembra/controller-host';
import { ApprovalType, isEqualJson, type Json, providerErrors, rpcErrors } from '@nembra/primitives';
import { CaveatDoesNotExistError, PermissionDoesNotExistError } from './errors';
import {
  type Caveat,
  type CaveatSpecification,
  type Permission,
  type PermissionControllerMessenger,
  type PermissionControllerMethods,
  type PermissionControllerState,
  type PermissionRequestMetadata,
  type PermissionSpecification,
  type Permissions,
  type PermissionsGrant,
  type PermissionsRequest,
  PermissionType,
  type RequestedPermissions,
  type RestrictedMethod,
  type Subject,
  SubjectType,
} from './types';

export type PermissionControllerOptions = {
  messenger: PermissionControllerMessenger;
  state?: Partial<PermissionControllerState>;
  caveatSpecifications: Record<string, CaveatSpecification>;
  permissionSpecifications: Record<string, PermissionSpecification>;
  unrestrictedMethods: readonly string[];
};

const metadata = {
  subjects: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
};

/**
 * Builds a new object per call, so controllers do not share one `subjects` record.
 */
export const getDefaultPermissionControllerState = (): PermissionControllerState => ({ subjects: {} });

/** Stores the permissions of each origin, and asks the user before it grants new ones. */
export class PermissionController
  extends BaseController<'PermissionController', PermissionControllerState, PermissionControllerMessenger>
  implements PermissionControllerMethods
{
  /**
   * For callers to read: executeRestrictedMethod does not consult it, and refuses a name that has
   * no restricted method specification.
   */
  readonly unrestrictedMethods: ReadonlySet<string>;
  readonly #caveatSpecifications: Record<string, CaveatSpecification>;
  readonly #permissionSpecifications: Record<string, PermissionSpecification>;
  /** The pending requests, and the granted permissions after an approval. */
  readonly #waiting = new Map<string, { request: PermissionsRequest; granted?: Permissions }>();

  constructor({
    messenger,
    state,
    caveatSpecifications,
    permissionSpecifications,
    unrestrictedMethods,
  }: PermissionControllerOptions) {
    super({
      name: 'PermissionController',
      metadata,
      messenger,
      state: { ...getDefaultPermissionControllerState(), ...state },
    });
    this.#caveatSpecifications = caveatSpecifications;
    this.#permissionSpecifications = permissionSpecifications;
    this.unrestrictedMethods = new Set(unrestrictedMethods);
    messenger.registerMethodActionHandlers(this, [
      'hasPermission',
      'hasPermissions',
      'getPermission',
      'getPermissions',
      'getSubjectNames',
      'getCaveat',
      'updateCaveat',
      'grantPermissions',
      'grantPermissionsIncremental',
      'requestPermissions',
      'requestPermissionsIncremental',
      'acceptPermissionsRequest',
      'rejectPermissionsRequest',
      'revokePermission',
      'revokePermissions',
      'revokeAllPermissions',
      'getEndowments',
      'executeRestrictedMethod',
      'clearState',
    ]);
  }

  hasPermission(origin: string, name: string): boolean {
    return this.getPermission(origin, name) !== undefined;
  }

  hasPermissions(origin: string): boolean {
    return this.getPermissions(origin) !== undefined;
  }

  getPermission(origin: string, name: string): Permission | undefined {
    const permissions = this.getPermissions(origin);
    return permissions && ownEntry(permissions, name);
  }

  getPermissions(origin: string): Permissions | undefined {
    return ownEntry(this.state.subjects, origin)?.permissions;
  }

  getSubjectNames(): string[] {
    return Object.keys(this.state.subjects);
  }

  /**
   * Throws when the origin lacks the permission, but returns undefined when just the caveat is
   * missing.
   */
  getCaveat(origin: string, name: string, caveatType: string): Caveat | undefined {
    return this.#getHeld(origin, name).caveats?.find(({ type }) => type === caveatType);
  }

  /**
   * Replaces the value of a caveat that is already there and throws if there is none. The
   * permission keeps its id and date.
   */
  updateCaveat(origin: string, name: string, caveatType: string, value: unknown): void {
    const permission = this.#getHeld(origin, name);
    const previous = permission.caveats?.find(({ type }) => type === caveatType);
    if (!previous) throw new CaveatDoesNotExistError(origin, name, caveatType);
    const caveat = { type: caveatType, value };
    // Runs before the comparison below, so even an unchanged value is validated.
    this.#checkCaveat(caveat, origin, name, previous);
    if (isEqualJson(previous.value, value)) return;
    const caveats = permission.caveats!.map((held) => (held === previous ? caveat : held));
    this.#write(origin, { [name]: { ...permission, caveats } });
  }

  /**
   * Grants without asking the user. By default the origin's other permissions stay; with
   * `preserveExistingPermissions` false the new set replaces them all.
   */
  grantPermissions({
    subject: { origin },
    approvedPermissions,
    preserveExistingPermissions = true,
  }: PermissionsGrant): Permissions {
    // Everything is built and validated before the write, so one invalid permission leaves the
    // state unchanged.
    const granted = this.#build(origin, approvedPermissions);
    this.#write(origin, granted, preserveExistingPermissions);
    return granted;
  }

  /**
   * Merges with the held caveats first, because #write replaces a permission of the same name as a
   * whole.
   */
  grantPermissionsIncremental({ subject, approvedPermissions, requestData }: PermissionsGrant): Permissions {
    const merged = this.#merge(subject.origin, approvedPermissions);
    return this.grantPermissions({ subject, approvedPermissions: merged, requestData });
  }

  async requestPermissions(
    { origin }: Subject,
    requested: RequestedPermissions,
    { metadata: details }: { metadata?: PermissionRequestMetadata } = {},
  ): Promise<[Permissions, PermissionsRequest['metadata']]> {
    // Refuses a malformed request before the user is asked. The grant validators run later, when
    // the approved permissions are built.
    this.#checkRequest(origin, requested);
    return this.#ask(origin, { metadata: details, permissions: requested });
  }

  async requestPermissionsIncremental(
    { origin }: Subject,
    requested: RequestedPermissions,
    { metadata: details }: { metadata?: PermissionRequestMetadata } = {},
  ): Promise<[Permissions, PermissionsRequest['metadata']]> {
    this.#checkRequest(origin, requested);
    // The approval shows the merged permissions and, in `added`, what was asked for.
    // `isIncremental` comes last, so the caller's metadata cannot override it.
    return this.#ask(origin, {
      metadata: { ...details, isIncremental: true },
      permissions: this.#merge(origin, requested),
      added: requested,
    });
  }

  /**
   * Runs while #ask waits for the approval. The answer may hold fewer permissions than the
   * request; it is stored, and then #ask can continue.
   */
  async acceptPermissionsRequest({ metadata: { id }, permissions }: PermissionsRequest): Promise<void> {
    const waiting = this.#waiting.get(id);
    // `granted` marks a request as accepted, so a second acceptance fails like an unknown id.
    if (!waiting || waiting.granted) throw new Error(`Permissions request with id '${id}' not found.`);
    const { origin } = waiting.request.metadata;
    const names = Object.keys(permissions);
    if (names.length === 0) throw rpcErrors.internal('No permission has been approved.');
    // If `a` and `b` were asked for, approving `a` alone passes, while approving `c` throws.
    const unasked = names.find((name) => !ownEntry(waiting.request.permissions, name));
    if (unasked) throw rpcErrors.internal(`The permission "${unasked}" was not asked for.`);
    // The origin comes from the request, so an answer cannot grant permissions to another one.
    const granted = this.#build(origin, permissions);
    // Comes before the write, so that an approval which is no longer pending changes no state.
    if (!this.messenger.call('ApprovalController:hasRequest', { id })) {
      throw new Error(`Permissions request with id '${id}' not found.`);
    }
    this.#write(origin, granted);
    // Must be set before acceptRequest: once the approval settles, #ask reads this field and
    // throws if it is missing.
    waiting.granted = granted;
    await this.messenger.call('ApprovalController:acceptRequest', id);
  }

  /**
   * Leaves the entry in `#waiting`; #ask removes it when the approval call settles.
   */
  async rejectPermissionsRequest(id: string): Promise<void> {
    if (!this.#waiting.has(id)) throw new Error(`Permissions request with id '${id}' not found.`);
    this.messenger.call('ApprovalController:rejectRequest', id, providerErrors.userRejectedRequest());
  }

  revokePermission(origin: string, name: string): void {
    this.revokePermissions({ [origin]: [name] });
  }

  revokePermissions(namesByOrigin: Record<string, string[]>): void {
    for (const [origin, names] of Object.entries(namesByOrigin)) {
      // Checks the names first, so a permission that is not held throws before anything is
      // revoked.
      for (const name of names) this.#getHeld(origin, name);
    }
    this.update((state) => {
      for (const [origin, names] of Object.entries(namesByOrigin)) {
        const subject = state.subjects[origin]!;
        for (const name of names) delete subject.permissions[name];
        // A subject without permissions is not kept, so hasPermissions turns false and
        // getSubjectNames no longer lists the origin.
        if (Object.keys(subject.permissions).length === 0) delete state.subjects[origin];
      }
    });
  }

  revokeAllPermissions(origin: string): void {
    if (!this.hasPermissions(origin)) return;
    this.update((state) => {
      delete state.subjects[origin];
    });
  }

  /**
   * Throws for a name that is not an endowment, but returns undefined when the origin does not
   * hold it.
   */
  getEndowments(origin: string, name: string): unknown {
    const specification = ownEntry(this.#permissionSpecifications, name);
    if (specification?.permissionType !== PermissionType.Endowment) {
      throw rpcErrors.internal(`There is no endowment "${name}".`);
    }
    const permission = this.getPermission(origin, name);
    return permission && specification.endowmentGetter({ origin, permission });
  }

  async executeRestrictedMethod(origin: string, name: string, params?: unknown): Promise<unknown> {
    const specification = ownEntry(this.#permissionSpecifications, name);
    if (specification?.permissionType !== PermissionType.RestrictedMethod) {
      throw rpcErrors.methodNotFound(`The method "${name}" does not exist / is not available.`);
    }
    const permission = this.getPermission(origin, name);
    if (!permission) throw providerErrors.unauthorized();
    // Wraps the implementation once per caveat, in stored order. With caveats A and B the result
    // is B(A(method)), so B's decorator is the outer one. A caveat without a decorator leaves the
    // method as it is.
    const method = (permission.caveats ?? []).reduce<RestrictedMethod>(
      (inner, caveat) => ownEntry(this.#caveatSpecifications, caveat.type)?.decorator?.(inner, caveat) ?? inner,
      specification.methodImplementation,
    );
    return method({ method: name, params, context: { origin } });
  }

  clearState(): void {
    this.update(getDefaultPermissionControllerState);
  }

  async #ask(
    origin: string,
    { metadata: details, ...request }: Omit<PermissionsRequest, 'metadata'> & { metadata?: PermissionRequestMetadata },
  ): Promise<[Permissions, PermissionsRequest['metadata']]> {
    const id = crypto.randomUUID();
    // `id` and `origin` follow the spread, so the caller's metadata cannot replace them.
    const requestData: PermissionsRequest = { ...request, metadata: { ...details, id, origin } };
    const waiting: { request: PermissionsRequest; granted?: Permissions } = { request: requestData };
    // Recorded before the approval opens, because acceptPermissionsRequest finds the request by
    // this id.
    this.#waiting.set(id, waiting);
    try {
      await this.messenger.call(
        'ApprovalController:addRequest',
        { id, origin, type: ApprovalType.RequestPermissions, requestData: toJson(requestData) },
        true,
      );
    } finally {
      // Also runs after a rejection. The local `waiting` is the same object as the removed entry,
      // so `granted` stays readable below.
      this.#waiting.delete(id);
    }
    // If the approval was accepted elsewhere, no permissions were granted.
    if (!waiting.granted) throw rpcErrors.internal('The request was answered without permissions.');
    return [waiting.granted, requestData.metadata];
  }

  #getHeld(origin: string, name: string): Permission {
    const permission = this.getPermission(origin, name);
    if (!permission) throw new PermissionDoesNotExistError(origin, name);
    return permission;
  }

  /**
   * With `a` and `b` held, writing `b` and `c` leaves `a`, the new `b` and `c`. With `keepOthers`
   * false, `a` is gone.
   */
  #write(origin: string, permissions: Permissions, keepOthers = true): void {
    this.update((state) => {
      const held = keepOthers ? state.subjects[origin]?.permissions : undefined;
      state.subjects[origin] = { origin, permissions: { ...held, ...permissions } };
    });
  }

  /** Builds the permissions to store, or throws. */
  #build(origin: string, approved: RequestedPermissions): Permissions {
    if (!origin) throw rpcErrors.internal('A permission needs an owner.');
    return Object.fromEntries(
      Object.entries(approved).map(([name, { caveats }]) => {
        const { validator } = this.#getSpecification(origin, name);
        // A permission granted again keeps its id but gets a new date. Its held caveats let the
        // grant validators compare old and new.
        const held = this.getPermission(origin, name);
        for (const caveat of caveats ?? []) {
          this.#checkCaveat(
            caveat,
            origin,
            name,
            held?.caveats?.find(({ type }) => type === caveat.type),
          );
        }
        // Takes just the type and value of each caveat, and stores an empty list as null.
        const permission: Permission = {
          id: held?.id ?? crypto.randomUUID(),
          parentCapability: name,
          invoker: origin,
          caveats: caveats && caveats.length > 0 ? caveats.map(({ type, value }) => ({ type, value })) : null,
          date: Date.now(),
        };
        validator?.(permission, origin, name);
        return [name, permission];
      }),
    );
  }

  /** The origin's permissions if the additions were granted. */
  #merge(origin: string, added: RequestedPermissions): RequestedPermissions {
    // Returns just the names in `added`; the origin's other permissions survive because #write
    // keeps them.
    return Object.fromEntries(
      Object.entries(added).map(([name, { caveats }]) => {
        const held = this.getPermission(origin, name)?.caveats ?? [];
        const merged = (caveats ?? []).map(({ type, value }) => {
          const previous = held.find((caveat) => caveat.type === type);
          const merger = ownEntry(this.#caveatSpecifications, type)?.merger;
          // With a merger that unites lists, held ["x"] and new ["y"] give ["x", "y"]. Without a
          // merger or a held caveat, the new value is taken as it is.
          return { type, value: previous && merger ? merger(previous.value, value) : value };
        });
        // Held caveats of types that were not asked for stay. They come first, so the decorators
        // of the merged ones wrap around theirs.
        const untouched = held.filter(({ type }) => !merged.some((caveat) => caveat.type === type));
        return [name, { caveats: [...untouched, ...merged] }];
      }),
    );
  }

  #checkRequest(origin: string, requested: RequestedPermissions): void {
    const entries = Object.entries(requested);
    if (entries.length === 0) throw rpcErrors.invalidParams('No permission is asked for.');
    for (const [name, { caveats }] of entries) {
      this.#getSpecification(origin, name);
      for (const caveat of caveats ?? []) this.#checkCaveatForm(caveat, origin, name);
    }
  }

  #getSpecification(origin: string, name: string): PermissionSpecification {
    const specification = ownEntry(this.#permissionSpecifications, name);
    if (!specification) throw rpcErrors.methodNotFound(`There is no permission "${name}".`);
    const { subjectTypes } = specification;
    const type = this.messenger.call('SubjectMetadataController:getSubjectMetadata', origin)?.subjectType;
    // An empty or absent list admits every subject type. An origin without metadata counts as
    // Unknown, so a non-empty list must name that type to admit it.
    if (subjectTypes?.length && !subjectTypes.includes(type ?? SubjectType.Unknown)) {
      throw rpcErrors.invalidParams(`"${origin}" cannot hold the permission "${name}".`);
    }
    return specification;
  }

  #checkCaveat(caveat: Caveat, origin: string, name: string, previous: Caveat | undefined): void {
    this.#checkCaveatForm(caveat, origin, name).grantValidator?.(caveat, previous);
  }

  /**
   * The type needs a specification and a place in the permission's `allowedCaveats`; without that
   * list, the permission takes no caveats. The specification is returned so that #checkCaveat can
   * go on to its grant validator.
   */
  #checkCaveatForm(caveat: Caveat, origin: string, name: string): CaveatSpecification {
    const specification = ownEntry(this.#caveatSpecifications, caveat.type);
    const isAllowed = ownEntry(this.#permissionSpecifications, name)?.allowedCaveats?.includes(caveat.type);
    if (!specification || !isAllowed) {
      throw rpcErrors.invalidParams(`The permission "${name}" takes no caveat of type "${caveat.type}".`);
    }
    specification.validator?.(caveat, origin, name);
    return specification;
  }
}

/** Names come from outside, and every object inherits a "constructor". */
function ownEntry<Value>(record: Record<string, Value>, name: string): Value | undefined {
  // For "constructor", plain indexing would return the inherited function; this gives undefined
  // unless the record has its own entry.
  return Object.hasOwn(record, name) ? record[name] : undefined;
}

/**
 * Gives the approval a separate copy, without undefined members such as an absent `added`.
 */
function toJson(request: PermissionsRequest): Record<string, Json> {
  return JSON.parse(JSON.stringify(request));
}
