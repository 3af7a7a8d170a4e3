/*
 * Keeps a list of granted permissions in step with a provider that is reached by RPC, and decodes
 * single permissions on that provider's request. A fetch validates the answer, marks each entry as
 * active and replaces the list together with its timestamp. A revocation goes to the provider
 * first and is followed by a fresh fetch, while `pendingRevocations` shows the direct ones still
 * under way. Decoding touches no state: it matches the caveats of a delegation against the
 * enforcer contracts of its chain.
 */
import { BaseController, createModuleLogger, isYoungerThan } from '@nembra/controller-host';
import { type Hex, isHex, isSameHex } from '@nembra/primitives';
import * as v from 'valibot';
import type {
  DecodePermissionRequest,
  PermissionRecord,
  RevocationParams,
  StoredPermission,
  VantroPermissionsControllerConfig,
  VantroPermissionsControllerMessenger,
  VantroPermissionsControllerState,
} from './controllerTypes';
import {
  createPermissionDecodersForContracts,
  findDecodersWithMatchingCaveatAddresses,
  reconstructDecodedPermission,
  selectUniqueDecoderAndDecodedPermission,
} from './decoders';
import {
  OriginNotAllowedError,
  PermissionDecodingError,
  VantroPermissionsFetchError,
  VantroPermissionsProviderError,
} from './errors';
import { executeMoxelRpc, projectLogger, requestMoxel, VantroPermissionsMoxelRpcMethod } from './executeMoxelRpc';
import type { ContractAddresses, DecodedPermission, PermissionType } from './types';

const log = createModuleLogger(projectLogger, 'VantroPermissionsController');

// The delegate can redeem a permission's context, and it shows what the user lets others spend.
const property = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
/**
 * Pending revocations are not persisted, because the call that would remove them does not outlive
 * the session.
 */
const metadata = {
  grantedPermissions: property,
  lastSyncedTimestamp: { ...property, includeInStateLogs: true },
  pendingRevocations: { ...property, persist: false },
};

/**
 * Marks a list that was never fetched; `Date.now()` does not give this value.
 */
const NEVER = -1;
const DEFAULT_PROVIDER_ID = 'npm:@nembra/permissions-provider';
const DEFAULT_MAX_SYNC_INTERVAL_MS = 30 * 24 * 3_600_000;
const ACTIVE = 'Active';

/**
 * The given state wins over the defaults, even where a key is present with the value undefined.
 */
export const createVantroPermissionsControllerState = (
  state: Partial<VantroPermissionsControllerState> = {},
): VantroPermissionsControllerState => ({
  grantedPermissions: [],
  lastSyncedTimestamp: NEVER,
  pendingRevocations: [],
  ...state,
});

/**
 * Requires a hex context in each entry and keeps the other fields as they are. A null or missing
 * answer passes and later becomes an empty list.
 */
const StoredPermissionsSchema = v.nullish(
  v.array(v.looseObject({ permissionResponse: v.looseObject({ context: v.custom<Hex>(isHex) }) })),
);

export type VantroPermissionsControllerOptions = {
  messenger: VantroPermissionsControllerMessenger;
  state?: Partial<VantroPermissionsControllerState>;
  config: VantroPermissionsControllerConfig;
  /** The enforcer contracts of a chain by name; undefined on chains without them. */
  getContracts?: (chainId: Hex) => ContractAddresses | undefined;
};

/** Lists the spending permissions that the user has granted, and decodes a permission from its delegation. */
export class VantroPermissionsController extends BaseController<
  'VantroPermissionsController',
  VantroPermissionsControllerState,
  VantroPermissionsControllerMessenger
> {
  readonly #config: VantroPermissionsControllerConfig;
  readonly #getContracts: (chainId: Hex) => ContractAddresses | undefined;
  /**
   * The running fetch, or null when there is none.
   */
  #fetchUnderWay: Promise<void> | null = null;

  /**
   * Without `getContracts` no chain has contracts, so each decoding fails with a
   * `PermissionDecodingError`.
   */
  constructor({ messenger, state, config, getContracts = () => undefined }: VantroPermissionsControllerOptions) {
    super({
      name: 'VantroPermissionsController',
      metadata,
      messenger,
      state: createVantroPermissionsControllerState(state),
    });
    this.#config = config;
    this.#getContracts = getContracts;
    // Other controllers call these methods by name through the messenger, so a renamed method must
    // be renamed here too.
    messenger.registerMethodActionHandlers(this, [
      'decodePermissionFromPermissionContextForOrigin',
      'fetchAndUpdateVantroPermissions',
      'initialize',
      'isPendingRevocation',
      'submitDirectRevocation',
      'submitRevocation',
    ]);
  }

  /** Resets the state when the wallet is deleted. */
  clearState(): void {
    this.update(() => createVantroPermissionsControllerState());
  }

  get vantroPermissionsProviderMoxelId(): string {
    return this.#config.vantroPermissionsProviderMoxelId ?? DEFAULT_PROVIDER_ID;
  }

  get supportedPermissionTypes(): PermissionType[] {
    return this.#config.supportedPermissionTypes;
  }

  /** Fetches the list if it was never fetched or is too old. */
  async initialize(): Promise<void> {
    const { maxSyncIntervalMs = DEFAULT_MAX_SYNC_INTERVAL_MS } = this.#config;
    const { lastSyncedTimestamp } = this.state;
    // The marker is tested first so that -1 is not taken for a time. A failed fetch rejects
    // `initialize` as well.
    if (lastSyncedTimestamp === NEVER || !isYoungerThan(maxSyncIntervalMs + 1, lastSyncedTimestamp)) {
      await this.fetchAndUpdateVantroPermissions();
    }
  }

  /** Concurrent callers share one fetch. */
  fetchAndUpdateVantroPermissions(): Promise<void> {
    // The field is cleared after success and failure alike, so a failed fetch is not handed to
    // later callers. Those who share the fetch also share its rejection.
    this.#fetchUnderWay ??= this.#fetch().finally(() => {
      this.#fetchUnderWay = null;
    });
    return this.#fetchUnderWay;
  }

  /**
   * Two origins occur here: the outer one is the caller and must be the provider, while the one in
   * `metadata` is only passed on into the result.
   */
  decodePermissionFromPermissionContextForOrigin({
    origin,
    chainId,
    delegation: { caveats, delegator, delegate, authority },
    metadata: { justification, origin: specifiedOrigin },
  }: DecodePermissionRequest): DecodedPermission {
    // Stands before the `try`, so that this error reaches the caller as it is and not wrapped as a
    // decoding error.
    if (origin !== this.vantroPermissionsProviderMoxelId) throw new OriginNotAllowedError({ origin });
    try {
      const contracts = this.#getContracts(chainId);
      if (!contracts) throw new Error(`Contracts not found for chainId: ${chainId}`);
      // The enforcer addresses alone narrow down the decoders; the next step gets the full caveats
      // to settle on one, whose type becomes the type of the permission.
      const candidateDecoders = findDecodersWithMatchingCaveatAddresses({
        enforcers: caveats.map(({ enforcer }) => enforcer),
        permissionDecoders: createPermissionDecodersForContracts(contracts),
      });
      const decoded = selectUniqueDecoderAndDecodedPermission({ candidateDecoders, caveats });
      const { decoder, expiry, data, rules } = decoded;
      return reconstructDecodedPermission({
        chainId,
        permissionType: decoder.permissionType,
        delegator,
        delegate,
        authority,
        expiry,
        data,
        justification,
        rules,
        specifiedOrigin,
      });
    } catch (cause) {
      // Covers missing contracts as well as caveats that cannot be decoded; the cause tells them
      // apart.
      throw new PermissionDecodingError({ cause });
    }
  }

  /**
   * Adds no pending entry itself, but removes those with the same context at the end. It resolves
   * only after the list has been fetched again.
   */
  async submitRevocation(params: RevocationParams): Promise<void> {
    const { permissionContext } = params;
    const method = VantroPermissionsMoxelRpcMethod.PermissionProviderSubmitRevocation;
    log('submitRevocation method called');
    try {
      const { messenger, vantroPermissionsProviderMoxelId: moxelId } = this;
      await requestMoxel({ messenger, moxelId, method, params });
      // A fetch from before the revocation may still return the revoked permission.
      await this.#fetchUnderWay?.catch(() => undefined);
      // The older fetch has cleared its field by now, so this call does not join it. Its failure
      // was swallowed above because it says nothing about the revocation.
      await this.fetchAndUpdateVantroPermissions();
      log('Successfully submitted revocation');
    } catch (cause) {
      // A fetch error means that the provider took the revocation and only the refresh failed, so
      // callers can tell this from a failed revocation.
      if (cause instanceof VantroPermissionsFetchError) {
        log('Revocation submitted successfully but failed to refresh permissions list', cause);
        const message = 'Failed to refresh permissions list after successful revocation';
        throw new VantroPermissionsFetchError({ message, cause });
      }
      log('Failed to submit revocation', cause);
      throw new VantroPermissionsProviderError({ method, cause });
    } finally {
      // Runs after the refresh, so the entry stays pending until the new list is in place. It goes
      // after a failure too, or the permission would look pending for the rest of the session.
      this.update((state) => {
        state.pendingRevocations = state.pendingRevocations.filter(
          (pending) => !isSameHex(pending.permissionContext, permissionContext),
        );
      });
    }
  }

  /** For a permission that is revoked without a transaction. */
  async submitDirectRevocation(params: RevocationParams): Promise<void> {
    const { permissionContext } = params;
    // The entry is added before the request, so `isPendingRevocation` is true while the provider
    // works.
    this.update((state) => {
      state.pendingRevocations.push({ id: `no-tx-${permissionContext}`, permissionContext });
    });
    await this.submitRevocation(params);
  }

  isPendingRevocation(permissionContext: Hex): boolean {
    return this.state.pendingRevocations.some((pending) => isSameHex(pending.permissionContext, permissionContext));
  }

  async #fetch(): Promise<void> {
    try {
      const answer = await executeMoxelRpc({
        messenger: this.messenger,
        moxelId: this.vantroPermissionsProviderMoxelId,
        method: VantroPermissionsMoxelRpcMethod.PermissionProviderGetGrantedPermissions,
        params: { isRevoked: false },
      });
      // Parsing comes before the update, so a malformed answer leaves the old list and timestamp
      // in place.
      const stored = v.parse(StoredPermissionsSchema, answer) as StoredPermission[] | null | undefined;
      const grantedPermissions = storedPermissionsToPermissionInfoWithMetadata(stored);
      // The timestamp moves only on success; an overdue list is therefore still overdue at the
      // next `initialize` after a failure.
      this.update((state) => ({ ...state, grantedPermissions, lastSyncedTimestamp: Date.now() }));
    } catch (cause) {
      const message = 'Failed to fetch vantro permissions';
      log(message, cause);
      throw new VantroPermissionsFetchError({ message, cause });
    }
  }
}

export function storedPermissionsToPermissionInfoWithMetadata(
  stored: StoredPermission[] | null | undefined,
): PermissionRecord[] {
  // The status comes after the spread and so replaces one that the entry may carry. It fits
  // because the fetch asks for permissions that are not revoked.
  return (stored ?? []).map((permission) => ({ ...permission, status: ACTIVE }));
}
