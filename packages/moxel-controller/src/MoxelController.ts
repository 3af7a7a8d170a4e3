import { BaseController, wait } from '@nembra/controller-host';
import { getKeyringCaveatOrigins, getMaxRequestTimeCaveat, isRpcOriginAllowed } from '@nembra/moxel-rpc-methods';
import {
  type AuxiliaryFileEncoding,
  CLIENT_ONLY_HANDLERS,
  DEFAULT_ENDOWMENTS,
  HandlerType,
  handlerEndowments,
  logError,
  logWarning,
  type MoxelControllerMethods,
  type MoxelControllerState,
  MoxelEndowments,
  type MoxelError,
  type MoxelJsonRpcRequest,
  MoxelNotAskedError,
  type MoxelRecord,
  type MoxelRpcRequest,
  MoxelStatus,
  MoxelStatusEvents,
  type MoxelSummary,
  type RequestedMoxels,
  Timer,
} from '@nembra/moxel-utils';
import { isObject, type Json, ORIGIN_NEMBRA, providerErrors, rpcErrors, toErrorMessage } from '@nembra/primitives';
import { readMoxelRpcResponse, transformMoxelRpcRequest } from './answers';
import { Installer } from './install/Installer';
import { trackInstallations } from './install/trackInstallations';
import { encodeAuxiliaryFile, MAX_FILE_SIZE, normalizeRelative } from './locations/files';
import { nextStatus } from './nextStatus';
import { StoredStates } from './StoredStates';
import type { MoxelControllerMessenger, MoxelControllerOptions, StoredFiles } from './types';

export const NEMBRA_ORIGIN = ORIGIN_NEMBRA;
const IDLE_CHECK_MS = 5_000;
const REQUEST_LIMIT_MS = 60_000;
/** The limit including the time in which the Moxel waits for the user. It also ends a Moxel that waits for itself. */
const LONGEST_REQUEST_MS = 30 * 60_000;

const kept = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: false };
const metadata = {
  isReady: { ...kept, persist: false, includeInStateLogs: true, usedInUi: true },
  moxels: { ...kept, includeInStateLogs: true, usedInUi: true },
  moxelStates: kept,
  unencryptedMoxelStates: kept,
  rollbackSnapshots: kept,
};

export const getDefaultMoxelControllerState = (): MoxelControllerState => ({
  isReady: false,
  moxels: {},
  moxelStates: {},
  unencryptedMoxelStates: {},
  rollbackSnapshots: {},
});

type PendingRequest = {
  requestId: number;
  /** Absent when the request asks the user nothing on behalf of the wallet. */
  name?: string;
  timer: Timer;
};
type MoxelRuntime = {
  /** The time when the last request ended or the Moxel was started. Null while it is stopped. */
  lastRequest: number | null;
  startPromise: Promise<unknown> | null;
  stopPromise: Promise<void> | null;
  pendingInboundRequests: PendingRequest[];
  pendingOutboundRequests: number;
};

/**
 * Manages every installed Moxel: its record, its stored state and its sandbox. All calls of its handlers go through
 * this controller.
 */
export class MoxelController
  extends BaseController<'MoxelController', MoxelControllerState, MoxelControllerMessenger>
  implements MoxelControllerMethods
{
  readonly #options: MoxelControllerOptions;
  readonly #runtimes = new Map<string, MoxelRuntime>();
  readonly #states: StoredStates;
  readonly #installer: Installer;
  #latch = createLatch();
  #idleCheck: ReturnType<typeof setInterval> | undefined;
  #lastRequestId = 0;
  #isClientActive: boolean | undefined;

  constructor(options: MoxelControllerOptions) {
    const { messenger, state } = options;
    super({ name: 'MoxelController', metadata, messenger, state: restoreState(state) });
    this.#options = options;
    this.#states = new StoredStates({
      ...options,
      read: () => this.state,
      write: (field, moxelId, text) =>
        this.update((draft) => {
          if (text === undefined) delete draft[field][moxelId];
          else if (Object.hasOwn(draft.moxels, moxelId)) draft[field][moxelId] = text;
        }),
    });
    this.#installer = new Installer({
      ...options,
      read: () => this.state,
      update: (change) => this.update(change),
      summarize,
      start: (moxelId) => this.startMoxel(moxelId),
      stop: (moxelId) => this.stopMoxel(moxelId),
      isServingWallet: (moxelId) =>
        this.#runtimeOf(moxelId).startPromise !== null || this.listWalletRequests(moxelId).length > 0,
      transition: (moxelId, event) => this.#transition(moxelId, event),
      disable: (moxelId) => this.disableMoxel(moxelId),
      forget: (moxelIds) => this.#forget(moxelIds),
      states: this.#states,
    });
    messenger.registerMethodActionHandlers(this, [
      'handleRequest',
      'getMoxel',
      'getRunnableMoxels',
      'getPermittedMoxels',
      'getMoxelState',
      'updateMoxelState',
      'clearMoxelState',
      'getMoxelFile',
      'isMinimumPlatformVersion',
      'setClientActive',
      'installMoxels',
      'removeMoxel',
      'enableMoxel',
      'disableMoxel',
      'disconnectOrigin',
      'getMoxelIcon',
    ]);
    messenger.subscribe('ExecutionService:unhandledError', this._onUnhandledMoxelError);
    messenger.subscribe('ExecutionService:outboundRequest', this._onOutboundRequest);
    messenger.subscribe('ExecutionService:outboundResponse', this._onOutboundResponse);
    // The list is also fetched while the wallet stays open, and a Moxel on it must not run until the next login.
    messenger.subscribe('MoxelRegistryController:registryUpdated', (isChanged) => {
      if (isChanged) void this.#applyVerdicts();
    });
    trackInstallations({
      messenger,
      clientConfig: options.clientConfig,
      callLifecycleHook: (moxelId, handler) => this.#callLifecycleHook(ORIGIN_NEMBRA, moxelId, handler),
    });
  }

  /** Call it once after the Engine has been built. Never throws. */
  async init(waitForPlatform = true): Promise<void> {
    try {
      await this.#installer.prepare();
      this.#latch.open();
      const check = this.#ensureCanUsePlatform();
      if (waitForPlatform) await check;
      else check.catch((error) => logError('The platform cannot be used yet.', error));
      this.#callLifecycleHooks(HandlerType.OnStart);
    } catch (error) {
      this.#latch.open();
      logWarning('Error during MoxelController initialization.', error);
    }
  }

  /** Call it after a change of the setting: stops all Moxels when they are no longer allowed. */
  async checkPlatform(): Promise<void> {
    await this.#ensureCanUsePlatform().catch(() => this.stopAllMoxels());
  }

  async handleRequest({ moxelId, origin, handler, request }: MoxelRpcRequest): Promise<unknown> {
    await this.#ensureCanUsePlatform();
    this.#checkMayAsk({ moxelId, origin, handler, request });
    const call = { messenger: this.messenger, moxelId, handler };
    const asked = transformMoxelRpcRequest(call, { jsonrpc: '2.0' as const, ...request });
    await this.#ensureRunning(moxelId).catch((error: unknown) => {
      throw new MoxelNotAskedError(toErrorMessage(error), { cause: error });
    });

    const runtime = this.#runtimeOf(moxelId);
    this.#lastRequestId += 1;
    const requestId = this.#lastRequestId;
    const timer = new Timer(this.#requestLimitOf(moxelId, handler), {
      ms: LONGEST_REQUEST_MS,
      // Timers pause while the wallet is locked, since the Moxel may be waiting for the unlock.
      isHeld: () => !this.messenger.call('KeyringController:getState').isUnlocked,
    });
    const name = mayAskForWallet(handler, request) ? (readId(request) ?? crypto.randomUUID()) : undefined;
    runtime.pendingInboundRequests.push({ requestId, name, timer });
    let isLate = false;
    const late = new Promise<never>((_, reject) => {
      timer.start(() => {
        isLate = true;
        reject(rpcErrors.limitExceeded(`Moxel "${moxelId}" did not answer in time.`));
      });
      if (runtime.pendingOutboundRequests > 0) timer.pause();
    });
    let isSuccess = false;
    try {
      const sent = { id: requestId, ...asked };
      const answer = this.messenger.call('ExecutionService:handleMoxelRequest', moxelId, {
        origin,
        handler,
        request: sent,
      });
      const result = await readMoxelRpcResponse(call, asked, await Promise.race([answer, late]));
      isSuccess = true;
      return result;
    } finally {
      timer.cancel();
      this.#recordMoxelRpcRequestFinish({ moxelId, requestId, handler, origin, isSuccess });
      // A Moxel that hangs would delay all later requests too.
      if (isLate && runtime.pendingInboundRequests.length === 0) await this.stopMoxel(moxelId, MoxelStatusEvents.Crash);
    }
  }

  getMoxel(moxelId: string): MoxelRecord | undefined {
    return Object.hasOwn(this.state.moxels, moxelId) ? this.state.moxels[moxelId] : undefined;
  }

  getMoxelExpect(moxelId: string): MoxelRecord {
    const moxel = this.getMoxel(moxelId);
    if (!moxel) throw new Error(`Moxel "${moxelId}" not found.`);
    return moxel;
  }

  hasMoxel(moxelId: string): boolean {
    return this.getMoxel(moxelId) !== undefined;
  }

  isMoxelRunning(moxelId: string): boolean {
    return this.getMoxelExpect(moxelId).status === MoxelStatus.Running;
  }

  getRunnableMoxels(): MoxelRecord[] {
    return Object.values(this.state.moxels).filter(
      ({ enabled, blocked, status }) => enabled && !blocked && status !== MoxelStatus.Installing,
    );
  }

  getPermittedMoxels(origin: string): Record<string, MoxelSummary> {
    const installed = Object.keys(this.#installer.connectionsOf(origin) ?? {}).flatMap((id) => this.getMoxel(id) ?? []);
    const usable = installed.filter(({ status }) => status !== MoxelStatus.Installing);
    return Object.fromEntries(usable.map((moxel) => [moxel.id, summarize(moxel)]));
  }

  /**
   * The names of the requests that the wallet has sent to the Moxel, such as a signature. A request on behalf of a
   * site has the name of the site's request, any other is the user's own.
   */
  listWalletRequests(moxelId: string): string[] {
    const { pendingInboundRequests = [] } = this.#runtimes.get(moxelId) ?? {};
    return pendingInboundRequests.flatMap(({ name = [] }) => name);
  }

  async getMoxelState(moxelId: string, encrypted: boolean): Promise<Json> {
    this.getMoxelExpect(moxelId);
    return this.#states.get(moxelId, encrypted);
  }

  async updateMoxelState(moxelId: string, state: Json, encrypted: boolean, isUrgent = false): Promise<void> {
    this.getMoxelExpect(moxelId);
    await this.#states.update(moxelId, state, encrypted);
    if (!isUrgent) return;
    await this.#states.flush();
    await this.#options.flushState();
  }

  async clearMoxelState(moxelId: string, encrypted: boolean): Promise<void> {
    this.getMoxelExpect(moxelId);
    await this.#states.clear(moxelId, encrypted);
  }

  async getMoxelFile(
    moxelId: string,
    path: string,
    encoding: AuxiliaryFileEncoding = 'base64',
  ): Promise<string | null> {
    const wanted = normalizeRelative(path);
    if (!this.getMoxelExpect(moxelId).auxiliaryFiles.some((file) => file.path === wanted)) return null;
    const { auxiliaryFiles } = await this.#readFiles(moxelId);
    const file = auxiliaryFiles.find((candidate) => candidate.path === wanted);
    if (!file) return null;
    const text = encodeAuxiliaryFile(file.value, encoding);
    if (text.length < MAX_FILE_SIZE) return text;
    throw new Error(
      `Failed to encode static file to "${encoding}": Static files must be less than 64 MB when encoded.`,
    );
  }

  async getMoxelIcon(moxelId: string): Promise<string | undefined> {
    return (await this.#readFiles(moxelId)).svgIcon;
  }

  isMinimumPlatformVersion(moxelId: string, version: string): boolean {
    const { platformVersion } = this.getMoxelExpect(moxelId).manifest;
    return platformVersion !== undefined && this.#installer.isAtLeast(platformVersion, version);
  }

  setClientActive(isActive: boolean): void {
    if (isActive === this.#isClientActive) return;
    this.#isClientActive = isActive;
    if (!isActive) void this.#states.flush();
    this.#callLifecycleHooks(isActive ? HandlerType.OnActive : HandlerType.OnInactive);
  }

  installMoxels(
    origin: string,
    requested: RequestedMoxels,
    claim?: (approvalId: string) => void,
  ): Promise<Record<string, MoxelSummary>> {
    return this.#ensureCanUsePlatform().then(() => this.#installer.installMoxels(origin, requested, claim));
  }

  async updateRegistry(): Promise<void> {
    await this.#ensureCanUsePlatform();
    await this.#installer.updateRegistry();
  }

  async #applyVerdicts(): Promise<void> {
    try {
      await this.#ensureCanUsePlatform();
      await this.#installer.applyVerdicts();
    } catch (error) {
      logWarning('The new list of blocked Moxels could not be applied.', error);
    }
  }

  /** Starts the sandbox with the stored code. */
  async startMoxel(moxelId: string): Promise<unknown> {
    if (this.isMoxelRunning(moxelId)) throw new Error(`Moxel "${moxelId}" is already started.`);
    const runtime = this.#runtimeOf(moxelId);
    try {
      const { sourceCode } = await this.#readFiles(moxelId);
      const endowments = this.#getEndowments(moxelId);
      const result = await this.messenger.call('ExecutionService:executeMoxel', { moxelId, sourceCode, endowments });
      this.#transition(moxelId, MoxelStatusEvents.Start);
      runtime.lastRequest = Date.now();
      this.#idleCheck ??= setInterval(() => this.#stopMoxelsLastRequestPastMax(), IDLE_CHECK_MS);
      return result;
    } catch (error) {
      await this.#terminateMoxel(moxelId);
      throw error;
    }
  }

  async stopMoxel(moxelId: string, event: MoxelStatusEvents = MoxelStatusEvents.Stop): Promise<void> {
    if (!this.#runtimes.has(moxelId) && !this.hasMoxel(moxelId)) {
      throw new Error(`The moxel "${moxelId}" is not running.`);
    }
    const runtime = this.#runtimeOf(moxelId);
    runtime.stopPromise ??= this.#stop(moxelId, runtime, event).finally(() => {
      runtime.stopPromise = null;
    });
    await runtime.stopPromise;
  }

  async stopAllMoxels(): Promise<void> {
    await Promise.all([...this.#runtimes.keys()].map((moxelId) => this.stopMoxel(moxelId)));
  }

  enableMoxel(moxelId: string): void {
    const { enabled, blocked } = this.getMoxelExpect(moxelId);
    if (blocked) throw new Error(`Moxel "${moxelId}" is blocked and cannot be enabled.`);
    if (enabled) return;
    this.update((state) => {
      state.moxels[moxelId]!.enabled = true;
    });
    this.messenger.publish('MoxelController:moxelEnabled', summarize(this.getMoxelExpect(moxelId)));
  }

  async disableMoxel(moxelId: string): Promise<void> {
    this.getMoxelExpect(moxelId);
    this.update((state) => {
      state.moxels[moxelId]!.enabled = false;
    });
    await this.stopMoxel(moxelId);
    this.messenger.publish('MoxelController:moxelDisabled', summarize(this.getMoxelExpect(moxelId)));
  }

  removeMoxel(moxelId: string): Promise<void> {
    return this.removeMoxels([moxelId]);
  }

  async removeMoxels(moxelIds: string[]): Promise<void> {
    if (!Array.isArray(moxelIds)) throw new Error('Expected array of moxel ids.');
    const moxels = moxelIds.map((moxelId) => this.getMoxelExpect(moxelId));
    const fixed = moxels.find(({ removable }) => !removable);
    if (fixed) throw new Error(`${fixed.id} is not removable.`);
    await Promise.all(moxelIds.map((moxelId) => this.disableMoxel(moxelId)));
    await this.#forget(moxelIds);
    for (const moxel of moxels) {
      if (moxel.status === MoxelStatus.Installing) continue;
      this.messenger.publish('MoxelController:moxelUninstalled', summarize(moxel));
    }
  }

  disconnectOrigin(origin: string, moxelId: string): void {
    this.#installer.disconnectOrigin(origin, moxelId);
  }

  /** Removes every Moxel when the wallet is deleted. */
  async clearState(): Promise<void> {
    // Requests that waited for the old Moxels continue, and fail because the Moxels are gone.
    this.#latch.open();
    this.#latch = createLatch();
    await this.stopAllMoxels();
    await this.#forget(Object.keys(this.state.moxels));
    this.#states.drop();
    this.update(() => getDefaultMoxelControllerState());
    this.#runtimes.clear();
    await this.init(false);
  }

  override destroy(): void {
    super.destroy();
    clearInterval(this.#idleCheck);
    this.#states.drop();
    for (const { pendingInboundRequests } of this.#runtimes.values()) {
      for (const { timer } of pendingInboundRequests) timer.cancel();
    }
    this.messenger.clearEventSubscriptions('MoxelController:moxelInstalled');
    this.messenger.clearEventSubscriptions('MoxelController:moxelUpdated');
  }

  readonly _onUnhandledMoxelError = (moxelId: string, error: MoxelError): void => {
    logError(`Moxel "${moxelId}" has failed.`, error);
    if (this.#runtimes.has(moxelId)) void this.stopMoxel(moxelId, MoxelStatusEvents.Crash);
  };

  /**
   * While the Moxel waits for an answer of the wallet, for example from the user, the time limits of its requests
   * pause.
   */
  readonly _onOutboundRequest = (moxelId: string): void => {
    const runtime = this.#runtimeOf(moxelId);
    runtime.pendingOutboundRequests += 1;
    for (const { timer } of runtime.pendingInboundRequests) timer.pause();
  };

  readonly _onOutboundResponse = (moxelId: string): void => {
    const runtime = this.#runtimeOf(moxelId);
    runtime.pendingOutboundRequests = Math.max(0, runtime.pendingOutboundRequests - 1);
    if (runtime.pendingOutboundRequests > 0) return;
    for (const { timer } of runtime.pendingInboundRequests) timer.resume();
  };

  async #ensureCanUsePlatform(): Promise<void> {
    await this.#latch.opened;
    await this.#options.waitForPlatformReady();
    const isReady = !this.#options.getPlatformFlags().disableMoxels;
    this.update((state) => {
      state.isReady = isReady;
    });
    if (isReady) return;
    throw new MoxelNotAskedError(
      'The Moxels platform requires basic functionality to be used. Enable basic functionality in the settings to use the Moxels platform.',
    );
  }

  /** Runs before the sandbox starts, so that a caller without permission cannot start a Moxel. */
  #checkMayAsk({ moxelId, origin, handler, request }: MoxelRpcRequest): void {
    const { status, enabled, blocked, initialPermissions } = this.getMoxelExpect(moxelId);
    if (status === MoxelStatus.Installing || status === MoxelStatus.Updating) {
      throw new MoxelNotAskedError(`Moxel "${moxelId}" is being installed.`);
    }
    if (blocked) throw new MoxelNotAskedError(`Moxel "${moxelId}" is blocked.`);
    if (!enabled) throw new MoxelNotAskedError(`Moxel "${moxelId}" is disabled.`);

    const isWallet = origin === ORIGIN_NEMBRA;
    const endowment = handlerEndowments[handler];
    const isHeld = endowment === null || this.messenger.call('PermissionController:hasPermission', moxelId, endowment);
    const isOffered = Object.hasOwn(handlerEndowments, handler) && isHeld;
    if (!isOffered || (!isWallet && CLIENT_ONLY_HANDLERS.includes(handler))) {
      throw rpcErrors.methodNotFound(`Moxel "${moxelId}" does not offer "${handler}" to "${origin}".`);
    }
    if (isWallet) return;
    if (handler === HandlerType.OnRpcRequest && !isRpcOriginAllowed(initialPermissions, origin)) {
      throw providerErrors.unauthorized(`Moxel "${moxelId}" does not answer "${origin}".`);
    }
    if (handler !== HandlerType.OnKeyringRequest) return;
    const permission = this.messenger.call('PermissionController:getPermission', moxelId, MoxelEndowments.Keyring);
    const isKnown = getKeyringCaveatOrigins(permission)?.allowedOrigins?.includes(origin);
    if (!isKnown || !this.#options.getAllowedKeyringMethods(origin).includes(request.method)) {
      throw providerErrors.unauthorized(`"${origin}" may not call "${request.method}" of Moxel "${moxelId}".`);
    }
  }

  #requestLimitOf(moxelId: string, handler: HandlerType): number {
    const endowment = handlerEndowments[handler];
    const permission = endowment && this.messenger.call('PermissionController:getPermission', moxelId, endowment);
    return getMaxRequestTimeCaveat(permission || undefined) ?? REQUEST_LIMIT_MS;
  }

  async #ensureRunning(moxelId: string): Promise<void> {
    const runtime = this.#runtimeOf(moxelId);
    await runtime.stopPromise;
    if (this.isMoxelRunning(moxelId)) return;
    runtime.startPromise ??= this.startMoxel(moxelId).finally(() => {
      runtime.startPromise = null;
    });
    await runtime.startPromise;
  }

  #getEndowments(moxelId: string): string[] {
    const collected: string[] = [];
    for (const name of this.#options.endowmentPermissionNames) {
      if (!this.messenger.call('PermissionController:hasPermission', moxelId, name)) continue;
      const names = this.messenger.call('PermissionController:getEndowments', moxelId, name);
      if (!names) continue;
      const areTexts = Array.isArray(names) && names.every((given) => typeof given === 'string');
      if (!areTexts) throw new Error('Expected an array of string endowment names.');
      collected.push(...names);
    }
    const all = [...new Set([...DEFAULT_ENDOWMENTS, ...collected])];
    if (all.length < DEFAULT_ENDOWMENTS.length + collected.length) {
      const message = `Duplicate endowments found for ${moxelId}. Default endowments should not be requested.`;
      logError(message, collected);
    }
    return all;
  }

  async #stop(moxelId: string, runtime: MoxelRuntime, event: MoxelStatusEvents): Promise<void> {
    try {
      // A start in progress would otherwise finish after the stop.
      if (runtime.startPromise || this.getMoxel(moxelId)?.status === MoxelStatus.Running) {
        await this.#terminateMoxel(moxelId);
      }
    } finally {
      Object.assign(runtime, { lastRequest: null, pendingOutboundRequests: 0 });
      runtime.pendingInboundRequests = [];
      if (this.getMoxel(moxelId)?.status === MoxelStatus.Running) this.#transition(moxelId, event);
      if (!Object.values(this.state.moxels).some(({ status }) => status === MoxelStatus.Running)) {
        clearInterval(this.#idleCheck);
        this.#idleCheck = undefined;
      }
    }
  }

  async #terminateMoxel(moxelId: string): Promise<void> {
    await this.messenger.call('ExecutionService:terminateMoxel', moxelId);
    await wait(1);
    for (const { timer } of this.#runtimes.get(moxelId)?.pendingInboundRequests ?? []) timer.finish();
    await wait(1);
    const moxel = this.getMoxel(moxelId);
    if (moxel) this.messenger.publish('MoxelController:moxelTerminated', summarize(moxel));
  }

  #stopMoxelsLastRequestPastMax(): void {
    const { idleLimit } = this.#options;
    for (const [moxelId, { lastRequest, pendingInboundRequests }] of this.#runtimes) {
      const isBusy = pendingInboundRequests.length > 0 || lastRequest === null;
      if (!isBusy && idleLimit && Date.now() - lastRequest > idleLimit) void this.stopMoxel(moxelId);
    }
  }

  #recordMoxelRpcRequestFinish(request: {
    moxelId: string;
    requestId: number;
    handler: HandlerType;
    origin: string;
    isSuccess: boolean;
  }): void {
    const { moxelId, requestId, handler, origin, isSuccess } = request;
    const runtime = this.#runtimeOf(moxelId);
    const wasListed = runtime.pendingInboundRequests.some((pending) => pending.requestId === requestId);
    runtime.pendingInboundRequests = runtime.pendingInboundRequests.filter(
      (pending) => pending.requestId !== requestId,
    );
    if (wasListed && runtime.pendingInboundRequests.length === 0) runtime.lastRequest = Date.now();
    if (!isTrackableHandler(handler) || this.getMoxel(moxelId)?.preinstalled) return;
    try {
      this.#options.trackRequestFinish(moxelId, handler, isSuccess, origin);
    } catch (error) {
      logError(`Error when calling Kestlytics hook for moxel "${moxelId}": ${toErrorMessage(error)}`);
    }
  }

  #callLifecycleHooks(handler: HandlerType): void {
    for (const { id } of this.getRunnableMoxels()) {
      this.#callLifecycleHook(ORIGIN_NEMBRA, id, handler).catch((error) =>
        logError(`Error calling lifecycle hook "${handler}" for Moxel "${id}": ${toErrorMessage(error)}`),
      );
    }
  }

  async #callLifecycleHook(origin: string, moxelId: string, handler: HandlerType): Promise<void> {
    const endowment = handlerEndowments[handler];
    if (!endowment) throw new Error('Lifecycle hook must have an endowment.');
    if (!this.messenger.call('PermissionController:hasPermission', moxelId, endowment)) return;
    await this.handleRequest({ moxelId, origin, handler, request: { jsonrpc: '2.0', method: handler } });
  }

  #transition(moxelId: string, event: MoxelStatusEvents): void {
    const status = nextStatus({ ...this.getMoxelExpect(moxelId), event });
    this.update((state) => {
      state.moxels[moxelId]!.status = status;
    });
  }

  #runtimeOf(moxelId: string): MoxelRuntime {
    const runtime = this.#runtimes.get(moxelId) ?? {
      lastRequest: null,
      startPromise: null,
      stopPromise: null,
      pendingInboundRequests: [],
      pendingOutboundRequests: 0,
    };
    this.#runtimes.set(moxelId, runtime);
    return runtime;
  }

  async #readFiles(moxelId: string): Promise<StoredFiles> {
    return this.#installer.files.read(this.getMoxelExpect(moxelId));
  }

  /** Removes Moxels with their permissions, state and files. */
  async #forget(moxelIds: string[]): Promise<void> {
    const moxels = moxelIds.flatMap((moxelId) => this.getMoxel(moxelId) ?? []);
    for (const moxelId of moxelIds) {
      if (this.#runtimes.has(moxelId)) await this.stopMoxel(moxelId);
      this.#installer.revokeAll(moxelId);
      this.#states.drop(moxelId);
      this.#runtimes.delete(moxelId);
    }
    this.update((state) => {
      for (const moxelId of moxelIds) {
        delete state.moxels[moxelId];
        delete state.moxelStates[moxelId];
        delete state.unencryptedMoxelStates[moxelId];
        delete state.rollbackSnapshots[moxelId];
      }
    });
    await Promise.all(moxels.map((moxel) => this.#installer.files.remove(moxel)));
  }
}

const USER_HANDLERS: readonly HandlerType[] = [
  HandlerType.OnClientRequest,
  HandlerType.OnUserInput,
  HandlerType.OnHomePage,
  HandlerType.OnSettingsPage,
];
/** The methods that ask the user for approval; the other methods only read. */
const ASKING_KEYRING_METHODS: readonly string[] = [
  'keyring_createAccount',
  'keyring_createAccounts',
  'keyring_deleteAccount',
  'keyring_submitRequest',
];

function mayAskForWallet(handler: HandlerType, { method }: MoxelJsonRpcRequest): boolean {
  if (handler === HandlerType.OnKeyringRequest) return ASKING_KEYRING_METHODS.includes(method);
  return USER_HANDLERS.includes(handler);
}

function readId({ params }: MoxelJsonRpcRequest): string | undefined {
  return isObject(params) && typeof params.id === 'string' ? params.id : undefined;
}

/** Whether requests to the handler are counted in the analytics. */
function isTrackableHandler(handler: HandlerType): boolean {
  const tracked: HandlerType[] = [
    HandlerType.OnRpcRequest,
    HandlerType.OnTransaction,
    HandlerType.OnSignature,
    HandlerType.OnNameLookup,
    HandlerType.OnHomePage,
    HandlerType.OnSettingsPage,
  ];
  return tracked.includes(handler);
}

function summarize(moxel: MoxelRecord): MoxelSummary {
  const { id, version, status, enabled, blocked, preinstalled, hidden, initialPermissions, manifest } = moxel;
  const { proposedName } = manifest;
  return { id, version, status, enabled, blocked, preinstalled, hidden, initialPermissions, proposedName };
}

/**
 * Sandboxes end with the app, so no restored Moxel is running. `prepare` removes Moxels whose installation was
 * interrupted, with their permissions.
 */
function restoreState(stored: Partial<MoxelControllerState> = {}): MoxelControllerState {
  const state = { ...getDefaultMoxelControllerState(), ...stored, isReady: false };
  const moxels = Object.entries(state.moxels).map(([id, moxel]) => {
    const isOpen = moxel.status === MoxelStatus.Running || moxel.status === MoxelStatus.Updating;
    return [id, isOpen ? { ...moxel, status: MoxelStatus.Stopped } : moxel];
  });
  return { ...state, moxels: Object.fromEntries(moxels) };
}

function createLatch() {
  let open = () => {};
  const opened = new Promise<void>((resolve) => {
    open = resolve;
  });
  return { opened, open: () => open() };
}
