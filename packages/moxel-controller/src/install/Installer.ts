import { Mutex, wait } from '@nembra/controller-host';
import { processMoxelPermissions } from '@nembra/moxel-rpc-methods';
import {
  type BlockReason,
  getCaveatValue,
  getPlatformVersion,
  type InitialConnections,
  moxelsLogger as log,
  logError,
  logWarning,
  MOXEL_APPROVAL_INSTALL,
  MOXEL_APPROVAL_RESULT,
  MOXEL_APPROVAL_UPDATE,
  type MoxelApprovalState,
  MoxelCaveatType,
  type MoxelControllerState,
  type MoxelManifest,
  type MoxelRecord,
  MoxelRegistryStatus,
  MoxelStatus,
  MoxelStatusEvents,
  type MoxelSummary,
  type RequestedMoxels,
  type RollbackSnapshot,
  WALLET_MOXEL_PERMISSION_KEY,
} from '@nembra/moxel-utils';
import { type PermissionsGrant, type RequestedPermissions, SubjectType } from '@nembra/permission-controller';
import { isEqualJson, isObject, type Json, ORIGIN_NEMBRA, rpcErrors, toErrorMessage } from '@nembra/primitives';
import { gt, gte, satisfies, valid, validRange } from 'semver';
import { toBase64 } from '../locations/files';
import { isFetchableMoxelId } from '../locations/isFetchableMoxelId';
import type { FetchedMoxel, MoxelLocation } from '../locations/types';
import { fetchMoxel, getLocalizedMoxelManifest } from '../locations/validateFetchedMoxel';
import type { StoredStates } from '../StoredStates';
import type { MoxelControllerOptions, PreinstalledMoxel, StoredFiles } from '../types';
import { MoxelFiles } from './MoxelFiles';
import { ALLOWED_PERMISSIONS, calculatePermissionsChange, validateMoxelPermissions } from './permissionChanges';

type Host = MoxelControllerOptions & {
  read(): MoxelControllerState;
  update(change: (state: MoxelControllerState) => undefined): void;
  summarize(moxel: MoxelRecord): MoxelSummary;
  start(moxelId: string): Promise<unknown>;
  stop(moxelId: string): Promise<void>;
  /** Whether the Moxel is starting, or is handling a request of the wallet, such as a payment. */
  isServingWallet(moxelId: string): boolean;
  transition(moxelId: string, event: MoxelStatusEvents): void;
  disable(moxelId: string): Promise<void>;
  forget(moxelIds: string[]): Promise<void>;
  states: StoredStates;
};

type MoxelRequest = {
  origin: string;
  moxelId: string;
  location: MoxelLocation;
  versionRange: string;
  /** Receives the ids of the approval requests. */
  claim?(approvalId: string): void;
};
type Approval = { id: string; promise: Promise<unknown> };
/** The progress of one request. Its events are published once all of it has succeeded. */
type Batch = { installed: string[]; updated: string[]; announcements: (() => void)[] };

/** How often an automatic update checks whether a busy Moxel is free. */
const UPDATE_PAUSE_MS = 500;

/** Installs, updates, blocks and removes Moxels. */
export class Installer {
  readonly files: MoxelFiles;
  readonly #host: Host;
  readonly #locks = new Map<string, Mutex>();

  constructor(host: Host) {
    this.#host = host;
    this.files = new MoxelFiles(host.messenger, host.preinstalledMoxels);
  }

  /** Rolls back what the end of the app has interrupted, then installs and updates the preinstalled Moxels. */
  async prepare(): Promise<void> {
    const { read, forget, preinstalledMoxels } = this.#host;
    const halfInstalled = Object.values(read().moxels).filter(({ status }) => status === MoxelStatus.Installing);
    const steps = [
      ...halfInstalled.map(
        ({ id }) =>
          () =>
            forget([id]),
      ),
      ...Object.keys(read().rollbackSnapshots).map((id) => () => this.rollbackMoxel(id)),
      ...preinstalledMoxels.map((moxel) => () => this.#installPreinstalled(moxel)),
    ];
    // A failed step must not prevent the others.
    for (const step of steps) await step().catch((error) => logError('A Moxel could not be put in order.', error));
  }

  async installMoxels(
    origin: string,
    requested: RequestedMoxels,
    claim?: MoxelRequest['claim'],
  ): Promise<Record<string, MoxelSummary>> {
    const batch: Batch = { installed: [], updated: [], announcements: [] };
    const result: Record<string, MoxelSummary> = {};
    try {
      for (const [moxelId, options] of Object.entries(requested)) {
        const versionRange = readRange(moxelId, options);
        result[moxelId] = await this.#lockOf(moxelId).run(() => {
          const location = this.#locate(moxelId, versionRange);
          return this.processRequestedMoxel({ origin, moxelId, location, versionRange, claim }, batch);
        });
      }
      for (const moxelId of Object.keys(requested)) this.addMoxelToSubject(origin, moxelId);
    } catch (error) {
      for (const moxelId of batch.updated) await this.rollbackMoxel(moxelId);
      await this.#host.forget(batch.installed);
      throw error;
    }
    for (const moxelId of batch.updated) await this.#completeUpdate(moxelId);
    for (const announce of batch.announcements) announce();
    return result;
  }

  async processRequestedMoxel(request: MoxelRequest, batch: Batch): Promise<MoxelSummary> {
    const { origin, moxelId, location, versionRange } = request;
    const { messenger, summarize, stop, start, forget } = this.#host;
    const existing = this.#find(moxelId);
    if (existing && !location.shouldAlwaysReload) {
      if (satisfies(existing.version, versionRange, { includePrerelease: true })) {
        if (!existing.blocked) return summarize(existing);
        const allowed = await messenger.call('MoxelRegistryController:resolveVersion', moxelId, versionRange);
        const isMended = valid(allowed) !== null && gt(allowed, existing.version);
        if (!isMended || existing.preinstalled) throw blockedVersion(existing, existing.blockInformation);
      }
      // A site must not choose the version of a preinstalled Moxel.
      if (existing.preinstalled) throw versionMismatch(existing, versionRange);
      return this.updateMoxel(request, batch);
    }
    if (existing?.preinstalled && !this.#host.controllerFlags.forcePreinstalledMoxels) {
      throw versionMismatch(existing, versionRange);
    }

    let approval = this.#createApproval(request, MOXEL_APPROVAL_INSTALL);
    messenger.publish('MoxelController:moxelInstallStarted', moxelId, origin, false, false);
    try {
      if (existing) {
        await stop(moxelId);
        messenger.call('PermissionController:revokeAllPermissions', moxelId);
      }
      const { record, files } = await this.#fetch(request);
      await this.files.write(record, files);
      this.#store({ ...record, status: MoxelStatus.Installing }, files);
      await this.#authorize(record, approval);
      approval = this.#createApproval(request, MOXEL_APPROVAL_RESULT);
      await start(moxelId);
      this.#setApprovalState(approval, { loading: false, type: MOXEL_APPROVAL_INSTALL });
    } catch (error) {
      logError(`Error when adding ${moxelId}.`, error);
      await forget([moxelId]);
      this.#reportFailure({ request, approval, type: MOXEL_APPROVAL_INSTALL, error });
      throw error;
    }
    batch.installed.push(moxelId);
    const summary = summarize(this.#expect(moxelId));
    batch.announcements.push(() => messenger.publish('MoxelController:moxelInstalled', summary, origin, false));
    return summary;
  }

  /** Keeps a snapshot, with which the update can be undone until `#completeUpdate`. */
  async updateMoxel(request: MoxelRequest, batch: Batch, isAutomatic = false): Promise<MoxelSummary> {
    const { origin, moxelId } = request;
    const { messenger, summarize, stop, start, transition, dynamicPermissionNames, flushState } = this.#host;
    const existing = this.#expect(moxelId);
    const { preinstalled, version: previousVersion } = existing;
    let approval = isAutomatic ? undefined : this.#createApproval(request, MOXEL_APPROVAL_UPDATE);
    messenger.publish('MoxelController:moxelInstallStarted', moxelId, origin, true, preinstalled);
    try {
      // An automatic update does not ask the user, so the registry must have verified it.
      const { record: fetched, files } = await this.#fetch(request, isAutomatic);
      if (!gt(fetched.version, previousVersion)) {
        throw new Error(`Moxel "${moxelId}" has version "${previousVersion}", and is not replaced by an older one.`);
      }
      const { removable, hidden, hideMoxelBranding } = existing;
      const enabled = isEnabledByUser(existing);
      const record = { ...fetched, preinstalled, removable, hidden, hideMoxelBranding, enabled };
      const wanted = this.#readPermissions(record);
      const current = messenger.call('PermissionController:getPermissions', moxelId) ?? {};
      const change = calculatePermissionsChange(current, wanted, dynamicPermissionNames);
      let requestData: PermissionsGrant['requestData'];
      if (approval) {
        this.#setApprovalState(approval, {
          loading: false,
          connections: omit(record.initialConnections, existing.initialConnections),
          permissions: wanted as never,
          newPermissions: change.newPermissions as never,
          newVersion: record.version,
        });
        requestData = readAnswer(await approval.promise).requestData;
        approval = this.#createApproval(request, MOXEL_APPROVAL_RESULT);
      }

      // The user did not ask for this update, and may be making a payment.
      while (isAutomatic && this.#host.isServingWallet(moxelId)) await wait(UPDATE_PAUSE_MS);
      // From here on requests no longer start the Moxel.
      await stop(moxelId);
      transition(moxelId, MoxelStatusEvents.Update);
      await this.files.write(record, files);
      await this.#createRollbackSnapshot(moxelId, record.version);
      // The snapshot must be on disk before anything changes that is stored in other files.
      await flushState();
      this.#store({ ...record, status: MoxelStatus.Updating }, files);
      this.#updatePermissions({
        moxelId,
        unusedPermissions: Object.keys(change.unusedPermissions),
        newPermissions: change.newPermissions,
        requestData,
      });
      this.#changeConnections(moxelId, existing.initialConnections, record.initialConnections);
      if (enabled) await start(moxelId);
      else transition(moxelId, MoxelStatusEvents.Stop);
      if (approval) this.#setApprovalState(approval, { loading: false, type: MOXEL_APPROVAL_UPDATE });
    } catch (error) {
      logError(`Error when updating ${moxelId}.`, error);
      if (this.#host.read().rollbackSnapshots[moxelId]) await this.rollbackMoxel(moxelId);
      else if (this.#find(moxelId)?.status === MoxelStatus.Updating) transition(moxelId, MoxelStatusEvents.Stop);
      this.#reportFailure({ request, approval, type: MOXEL_APPROVAL_UPDATE, error, isUpdate: true, preinstalled });
      throw error;
    }
    batch.updated.push(moxelId);
    const summary = summarize(this.#expect(moxelId));
    // The registry may have blocked the old version, and so disabled it, since the update began.
    if (summary.enabled && !this.#host.read().rollbackSnapshots[moxelId]?.record.enabled) {
      batch.announcements.push(() => messenger.publish('MoxelController:moxelEnabled', summary));
    }
    batch.announcements.push(() =>
      messenger.publish('MoxelController:moxelUpdated', summary, previousVersion, origin, preinstalled, isAutomatic),
    );
    return summary;
  }

  /** Restores the version, code, state, permissions and connections from before the update. */
  async rollbackMoxel(moxelId: string): Promise<void> {
    const { messenger, read, update, stop, states, summarize } = this.#host;
    const snapshot = read().rollbackSnapshots[moxelId];
    if (!snapshot) throw new Error('A snapshot does not exist for this moxel.');
    await stop(moxelId);
    const undone = this.#find(moxelId);
    const { record, state, unencryptedState, permissions, connections, newVersion } = snapshot;
    states.drop(moxelId);
    update((draft) => {
      draft.moxels[moxelId] = { ...record, status: MoxelStatus.Stopped };
      restore(draft.moxelStates, moxelId, state);
      restore(draft.unencryptedMoxelStates, moxelId, unencryptedState);
      return undefined;
    });
    this.#introduce(record);
    messenger.call('PermissionController:revokeAllPermissions', moxelId);
    this.#updatePermissions({ moxelId, newPermissions: permissions });
    for (const origin of this.#connectedOrigins(moxelId)) {
      if (!connections.includes(origin)) this.disconnectOrigin(origin, moxelId);
    }
    for (const origin of connections) this.addMoxelToSubject(origin, moxelId);
    update((draft) => {
      delete draft.rollbackSnapshots[moxelId];
      return undefined;
    });
    const isOther = undone && undone.manifest.source.shasum !== record.manifest.source.shasum;
    if (isOther) await this.files.remove(undone);
    messenger.publish('MoxelController:moxelRolledback', summarize(this.#expect(moxelId)), newVersion);
  }

  async updateRegistry(): Promise<void> {
    const installed = await this.applyVerdicts();
    if (!this.#host.controllerFlags.autoUpdatePreinstalledMoxels) return;
    await Promise.allSettled(
      installed.filter(({ preinstalled }) => preinstalled).map((moxel) => this.#updateOwn(moxel)),
    );
  }

  /** Blocks what the registry blocks. Returns the installed Moxels. */
  async applyVerdicts(): Promise<MoxelRecord[]> {
    const { messenger, read } = this.#host;
    const installed = Object.values(read().moxels).filter(({ status }) => status !== MoxelStatus.Installing);
    const queries = installed.map(
      ({ id, version, manifest }) => [id, { version, checksum: manifest.source.shasum }] as const,
    );
    const verdicts = await messenger.call('MoxelRegistryController:get', Object.fromEntries(queries), true);
    await Promise.all(
      Object.entries(verdicts).map(([moxelId, { status, reason }]) => {
        if (status === MoxelRegistryStatus.Blocked) return this.#blockMoxel(moxelId, reason);
        // Without an answer from the registry, blocked Moxels stay blocked.
        return status === MoxelRegistryStatus.Unavailable ? undefined : this.#unblockMoxel(moxelId);
      }),
    );
    return installed;
  }

  /** The Moxels that an origin may call. */
  connectionsOf(origin: string): Record<string, unknown> | null {
    const permission = this.#host.messenger.call(
      'PermissionController:getPermission',
      origin,
      WALLET_MOXEL_PERMISSION_KEY,
    );
    return getCaveatValue<Record<string, unknown>>(permission, MoxelCaveatType.MoxelIds);
  }

  addMoxelToSubject(origin: string, moxelId: string): void {
    const connected = this.connectionsOf(origin);
    if (connected && Object.hasOwn(connected, moxelId)) return;
    this.#setConnections(origin, connected, { ...connected, [moxelId]: {} });
  }

  disconnectOrigin(origin: string, moxelId: string): void {
    const connected = this.connectionsOf(origin);
    if (!connected || !Object.hasOwn(connected, moxelId)) return;
    const { [moxelId]: _, ...left } = connected;
    this.#setConnections(origin, connected, left);
  }

  revokeAll(moxelId: string): void {
    this.#host.messenger.call('PermissionController:revokeAllPermissions', moxelId);
    for (const origin of this.#connectedOrigins(moxelId)) this.disconnectOrigin(origin, moxelId);
  }

  isAtLeast(version: string, least: string): boolean {
    return gte(version, least);
  }

  async #installPreinstalled(moxel: PreinstalledMoxel): Promise<void> {
    const { messenger, summarize } = this.#host;
    const { moxelId, manifest, removable, hidden, hideMoxelBranding, localizationFiles } = moxel;
    const existing = this.#find(moxelId);
    const flags = { preinstalled: true, removable, hidden, hideMoxelBranding };
    const isCurrent = existing?.manifest.source.shasum === manifest.source.shasum;
    if (existing && (isCurrent || gt(existing.version, manifest.version))) {
      if (!isEqualJson({ ...existing, ...flags }, existing)) this.#store({ ...existing, ...flags });
      return;
    }
    const record: MoxelRecord = {
      ...createRecord(moxelId, manifest),
      ...flags,
      enabled: existing ? isEnabledByUser(existing) : true,
      status: MoxelStatus.Stopped,
      localizationFiles,
    };
    const wanted = this.#readPermissions(record);
    const current = messenger.call('PermissionController:getPermissions', moxelId) ?? {};
    const change = calculatePermissionsChange(current, wanted, this.#host.dynamicPermissionNames);
    this.#store(record);
    this.#updatePermissions({
      moxelId,
      unusedPermissions: Object.keys(change.unusedPermissions),
      newPermissions: change.newPermissions,
    });
    this.#changeConnections(moxelId, existing?.initialConnections, record.initialConnections);
    const summary = summarize(record);
    if (!existing) messenger.publish('MoxelController:moxelInstalled', summary, ORIGIN_NEMBRA, true);
    else messenger.publish('MoxelController:moxelUpdated', summary, existing.version, ORIGIN_NEMBRA, true, false);
    if (existing && record.enabled && !existing.enabled) messenger.publish('MoxelController:moxelEnabled', summary);
    if (existing) await this.files.remove(existing);
  }

  async #updateOwn({ id: moxelId, version }: MoxelRecord): Promise<void> {
    const versionRange = await this.#host.messenger.call('MoxelRegistryController:resolveVersion', moxelId, '*', true);
    if (versionRange === '*' || !gt(versionRange, version)) return;
    await this.#lockOf(moxelId).run(async () => {
      const location = this.#locate(moxelId, versionRange);
      const batch: Batch = { installed: [], updated: [], announcements: [] };
      await this.updateMoxel({ origin: ORIGIN_NEMBRA, moxelId, location, versionRange }, batch, true);
      await this.#completeUpdate(moxelId);
      for (const announce of batch.announcements) announce();
    });
  }

  #locate(moxelId: string, versionRange: string): MoxelLocation {
    const { detectLocation, fetchFunction } = this.#host;
    return detectLocation(moxelId, { versionRange, fetch: fetchFunction });
  }

  /** The newest version may not be verified yet, and could not be installed. */
  async #locateAllowed({ moxelId, location, versionRange }: MoxelRequest): Promise<MoxelLocation> {
    const allowed = await this.#host.messenger.call('MoxelRegistryController:resolveVersion', moxelId, versionRange);
    return allowed === versionRange ? location : this.#locate(moxelId, allowed);
  }

  async #fetch(request: MoxelRequest, mustBeVerified = false): Promise<{ record: MoxelRecord; files: StoredFiles }> {
    const { moxelId, location, versionRange } = request;
    log(`Adding moxel: ${moxelId}`);
    const fetched = await fetchMoxel(location.shouldAlwaysReload ? location : await this.#locateAllowed(request));
    const manifest = fetched.manifest.result;
    const record = createRecord(moxelId, manifest);
    if (!satisfies(record.version, versionRange, { includePrerelease: true }))
      throw versionMismatch(record, versionRange);
    await this.#assertIsInstallAllowed(record, mustBeVerified);
    const isForced = this.#host.controllerFlags.forcePreinstalledMoxels && moxelId.startsWith('local:');
    const localizationFiles = fetched.localizationFiles.map(({ result }) => result);
    return {
      record: {
        ...record,
        ...(isForced && { preinstalled: true, hideMoxelBranding: true, hidden: false }),
        ...(localizationFiles.length > 0 && { localizationFiles }),
      },
      files: await toStoredFiles(fetched),
    };
  }

  async #assertIsInstallAllowed(record: MoxelRecord, mustBeVerified: boolean): Promise<void> {
    const { id, version, manifest, initialPermissions } = record;
    const { messenger, controllerFlags } = this.#host;
    const query = { version, checksum: manifest.source.shasum, permissions: initialPermissions };
    const { [id]: verdict } = await messenger.call('MoxelRegistryController:get', { [id]: query });
    const status = verdict?.status ?? MoxelRegistryStatus.Unavailable;
    if (status === MoxelRegistryStatus.Blocked) throw blockedVersion(record, verdict?.reason);
    const asksForMore = Object.keys(initialPermissions).some((name) => !ALLOWED_PERMISSIONS.includes(name));
    // Moxels under development are on no list. Only development builds can load them.
    const isListed = status === MoxelRegistryStatus.Verified || id.startsWith('local:');
    if ((mustBeVerified || (controllerFlags.requireAllowlist && asksForMore)) && !isListed) {
      const isSilent = status === MoxelRegistryStatus.Unavailable;
      const why = isSilent ? 'The registry is temporarily unavailable.' : 'The moxel is not on the allowlist.';
      throw new Error(`${refuse(record)} ${why}`);
    }
    this.#validatePlatformVersion(id, manifest.platformVersion);
  }

  #validatePlatformVersion(moxelId: string, platformVersion: string | undefined): void {
    const current = getPlatformVersion();
    if (!platformVersion || !gt(platformVersion, current)) return;
    const message = `The Moxel "${moxelId}" requires platform version "${platformVersion}" which is greater than the current platform version "${current}".`;
    if (this.#host.controllerFlags.rejectInvalidPlatformVersion) throw new Error(message);
    logWarning(message);
  }

  async #authorize(record: MoxelRecord, approval: Approval): Promise<void> {
    const { id: moxelId, initialConnections } = record;
    log(`Authorizing moxel: ${moxelId}`);
    const permissions = this.#readPermissions(record);
    const connections = initialConnections ?? {};
    this.#setApprovalState(approval, { loading: false, connections, permissions: permissions as never });
    const answer = readAnswer(await approval.promise);
    // The approval screen may leave out permissions, but cannot add any.
    const approved = Object.entries(permissions).filter(([name]) => !answer.names || answer.names.includes(name));
    this.#updatePermissions({
      moxelId,
      newPermissions: Object.fromEntries(approved),
      requestData: answer.requestData,
    });
    this.#changeConnections(moxelId, undefined, initialConnections);
  }

  #readPermissions({ initialPermissions }: MoxelRecord): RequestedPermissions {
    const permissions = processMoxelPermissions(initialPermissions) as RequestedPermissions;
    validateMoxelPermissions(permissions, this.#host.excludedPermissionMessages);
    return permissions;
  }

  /** Revokes before it grants: a permission cannot be granted again with other caveats while it is held. */
  #updatePermissions(change: {
    moxelId: string;
    unusedPermissions?: string[];
    newPermissions: RequestedPermissions;
    requestData?: PermissionsGrant['requestData'];
  }): void {
    const { moxelId, unusedPermissions = [], newPermissions: approvedPermissions, requestData } = change;
    const { messenger } = this.#host;
    if (unusedPermissions.length > 0) {
      messenger.call('PermissionController:revokePermissions', { [moxelId]: unusedPermissions });
    }
    if (Object.keys(approvedPermissions).length === 0) return;
    const subject = { origin: moxelId };
    messenger.call('PermissionController:grantPermissions', { subject, approvedPermissions, requestData });
  }

  #changeConnections(moxelId: string, old: InitialConnections = {}, wanted: InitialConnections = {}): void {
    for (const origin of Object.keys(omit(old, wanted))) this.disconnectOrigin(origin, moxelId);
    for (const origin of Object.keys(omit(wanted, old))) this.addMoxelToSubject(origin, moxelId);
  }

  #setConnections(origin: string, current: object | null, value: Record<string, unknown>): void {
    const { messenger } = this.#host;
    const name = WALLET_MOXEL_PERMISSION_KEY;
    if (Object.keys(value).length === 0) messenger.call('PermissionController:revokePermission', origin, name);
    else if (current) {
      messenger.call('PermissionController:updateCaveat', origin, name, MoxelCaveatType.MoxelIds, value);
    } else {
      const approvedPermissions = { [name]: { caveats: [{ type: MoxelCaveatType.MoxelIds, value }] } };
      messenger.call('PermissionController:grantPermissions', { subject: { origin }, approvedPermissions });
    }
  }

  #connectedOrigins(moxelId: string): string[] {
    const origins = this.#host.messenger.call('PermissionController:getSubjectNames');
    return origins.filter((origin) => Object.hasOwn(this.connectionsOf(origin) ?? {}, moxelId));
  }

  async #createRollbackSnapshot(moxelId: string, newVersion: string): Promise<void> {
    const { messenger, read, update, states } = this.#host;
    if (read().rollbackSnapshots[moxelId]) throw new Error(`Moxel "${moxelId}" rollback snapshot already exists.`);
    // The snapshot must include the latest state of the old version.
    await states.flush();
    const permissions = messenger.call('PermissionController:getPermissions', moxelId) ?? {};
    const snapshot: RollbackSnapshot = {
      record: this.#expect(moxelId),
      state: read().moxelStates[moxelId],
      unencryptedState: read().unencryptedMoxelStates[moxelId],
      permissions: Object.fromEntries(Object.entries(permissions).map(([name, { caveats }]) => [name, { caveats }])),
      connections: this.#connectedOrigins(moxelId),
      newVersion,
    };
    update((state) => {
      state.rollbackSnapshots[moxelId] = snapshot;
      return undefined;
    });
  }

  async #completeUpdate(moxelId: string): Promise<void> {
    const { read, update } = this.#host;
    const snapshot = read().rollbackSnapshots[moxelId];
    update((state) => {
      delete state.rollbackSnapshots[moxelId];
      return undefined;
    });
    if (snapshot) await this.files.remove(snapshot.record);
  }

  async #blockMoxel(moxelId: string, reason: BlockReason | undefined): Promise<void> {
    const { messenger, update, disable } = this.#host;
    const moxel = this.#find(moxelId);
    if (!moxel || moxel.blocked) return;
    update((state) => {
      Object.assign(state.moxels[moxelId]!, { blocked: true, blockInformation: reason, wasEnabled: moxel.enabled });
      return undefined;
    });
    try {
      await disable(moxelId);
    } catch (error) {
      logError(`Encountered error when stopping blocked moxel "${moxelId}".`, error);
    }
    messenger.publish('MoxelController:moxelBlocked', moxelId, reason);
  }

  /** Enables a Moxel that was disabled by the block; one that the user has disabled stays disabled. */
  #unblockMoxel(moxelId: string): void {
    const { messenger, update, summarize } = this.#host;
    const moxel = this.#find(moxelId);
    if (!moxel?.blocked) return;
    const { blockInformation: _, wasEnabled: __, ...rest } = moxel;
    const enabled = isEnabledByUser(moxel);
    update((state) => {
      state.moxels[moxelId] = { ...rest, blocked: false, enabled };
      return undefined;
    });
    messenger.publish('MoxelController:moxelUnblocked', moxelId);
    if (enabled) messenger.publish('MoxelController:moxelEnabled', summarize(this.#expect(moxelId)));
  }

  #store(record: MoxelRecord, files?: StoredFiles): void {
    this.#host.update((state) => {
      state.moxels[record.id] = record;
      return undefined;
    });
    this.#introduce(record, files?.svgIcon);
  }

  /** Registers the origin as a Moxel, which the permission controller needs to know. */
  #introduce({ id, version, manifest, localizationFiles = [] }: MoxelRecord, svgIcon?: string): void {
    this.#host.messenger.call('SubjectMetadataController:addSubjectMetadata', {
      origin: id,
      subjectType: SubjectType.Moxel,
      name: getLocalizedMoxelManifest(manifest, 'en', localizationFiles).proposedName,
      version,
      svgIcon: svgIcon ?? null,
    });
  }

  #createApproval({ origin, moxelId, claim }: MoxelRequest, type: string): Approval {
    const id = crypto.randomUUID();
    claim?.(id);
    const requestData = { metadata: { id, origin: moxelId, dappOrigin: origin }, moxelId };
    const request = { origin, id, type, requestData, requestState: { loading: true } };
    const promise = this.#host.messenger.call('ApprovalController:addRequest', request, true);
    // If the installation fails first, no caller awaits the promise, and its rejection would be unhandled.
    promise.catch(() => undefined);
    return { id, promise };
  }

  #setApprovalState({ id }: Approval, requestState: MoxelApprovalState): void {
    const { messenger } = this.#host;
    // The user may have closed the request.
    if (!messenger.call('ApprovalController:hasRequest', { id })) return;
    messenger.call('ApprovalController:updateRequestState', { id, requestState: requestState as Record<string, Json> });
  }

  #reportFailure(failure: {
    request: MoxelRequest;
    approval: Approval | undefined;
    type: string;
    error: unknown;
    isUpdate?: boolean;
    preinstalled?: boolean;
  }): void {
    const { request, approval, type, error, isUpdate = false, preinstalled = false } = failure;
    const message = toErrorMessage(error);
    if (approval) this.#setApprovalState(approval, { loading: false, type, error: message });
    const { origin, moxelId } = request;
    const { messenger } = this.#host;
    messenger.publish('MoxelController:moxelInstallFailed', moxelId, origin, isUpdate, message, preinstalled);
  }

  #find(moxelId: string): MoxelRecord | undefined {
    const { moxels } = this.#host.read();
    return Object.hasOwn(moxels, moxelId) ? moxels[moxelId] : undefined;
  }

  #expect(moxelId: string): MoxelRecord {
    const moxel = this.#find(moxelId);
    if (!moxel) throw new Error(`Moxel "${moxelId}" not found.`);
    return moxel;
  }

  /** Requests for the same Moxel run one after the other, so that the second one finds it installed. */
  #lockOf(moxelId: string): Mutex {
    const lock = this.#locks.get(moxelId) ?? new Mutex();
    this.#locks.set(moxelId, lock);
    return lock;
  }
}

function createRecord(id: string, manifest: MoxelManifest): MoxelRecord {
  const { version, initialPermissions, initialConnections, source } = manifest;
  return {
    id,
    version,
    manifest,
    status: MoxelStatus.Installing,
    enabled: true,
    blocked: false,
    preinstalled: false,
    hidden: false,
    hideMoxelBranding: false,
    removable: true,
    initialPermissions,
    initialConnections,
    auxiliaryFiles: (source.files ?? []).map((path) => ({ path })),
  };
}

async function toStoredFiles({ sourceCode, svgIcon, auxiliaryFiles }: FetchedMoxel): Promise<StoredFiles> {
  const encoded: StoredFiles['auxiliaryFiles'] = [];
  for (const { path, value } of auxiliaryFiles) encoded.push({ path, value: await toBase64(value) });
  const decoder = new TextDecoder();
  return {
    sourceCode: decoder.decode(sourceCode.value),
    svgIcon: svgIcon && decoder.decode(svgIcon.value),
    auxiliaryFiles: encoded,
  };
}

function readRange(moxelId: string, options: unknown): string {
  const version = (isObject(options) && options.version) ?? '*';
  const range = typeof version === 'string' && version.length <= 100 ? validRange(version || '*') : null;
  if (!isFetchableMoxelId(moxelId) || range === null) {
    throw rpcErrors.invalidParams(`"${moxelId}" is no Moxel id, or its version is no range.`);
  }
  return range;
}

function readAnswer(answer: unknown): { names?: string[]; requestData?: Record<string, unknown> } {
  if (!isObject(answer)) return {};
  const { permissions, ...requestData } = answer;
  return { names: isObject(permissions) ? Object.keys(permissions) : undefined, requestData };
}

const omit = (connections: InitialConnections = {}, known: InitialConnections = {}): InitialConnections =>
  Object.fromEntries(Object.entries(connections).filter(([origin]) => !Object.hasOwn(known, origin)));

const refuse = ({ id, version }: MoxelRecord) => `Cannot install version "${version}" of moxel "${id}":`;

function blockedVersion(moxel: MoxelRecord, reason: BlockReason | undefined): Error {
  return new Error(`${refuse(moxel)} The version is blocked. ${reason?.explanation ?? ''}`);
}

/**
 * Whether the user has enabled the Moxel. A block disables only one version, and the next version keeps the user's
 * choice.
 */
function isEnabledByUser({ blocked, enabled, wasEnabled = false }: MoxelRecord): boolean {
  return blocked ? wasEnabled : enabled;
}

function versionMismatch({ id, version }: MoxelRecord, versionRange: string): Error {
  return new Error(
    `Version mismatch. Manifest for "${id}" specifies version "${version}" which doesn't satisfy requested version range "${versionRange}".`,
  );
}

function restore(texts: Record<string, string>, moxelId: string, text: string | undefined): void {
  if (text === undefined) delete texts[moxelId];
  else texts[moxelId] = text;
}
