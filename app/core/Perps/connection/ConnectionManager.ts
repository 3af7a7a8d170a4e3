import { wait } from '@nembra/controller-host';
import {
  ensureError,
  PERPS_CONSTANTS,
  PERPS_ERROR_CODES,
  type PerpsController,
  type PerpsProviderId,
  perpsError,
  WebSocketConnectionState,
} from '@nembra/perps-controller';
import { backgroundTimer } from '~/platform/background-timer';
import { reachability } from '~/platform/reachability';
import { AppLogger, DevLogger } from '~/util/logger';
import { TraceName } from '~/util/trace';
import type { PerpsStreamManager } from '../streams/PerpsStreamManager';
import { PERPS_CUF_END_REASON } from '../traces/cufTags';
import {
  clearPendingPerpsCufTraces,
  endPerpsCufTrace,
  startPerpsCufTrace,
  watchPerpsCufAnyPositions,
} from '../traces/cufTraces';
import {
  PERPS_CONNECTION_SOURCE,
  type PerpsConnectionState,
  type PerpsConnectOptions,
  type PerpsLineState,
} from './types';

/** What the connection depends on. `isAllowed` is false while the wallet is locked or basic functionality is off. */
export type PerpsContext = {
  isAllowed: boolean;
  address: string | undefined;
  isTestnet: boolean;
  provider: PerpsProviderId | undefined;
  hip3ConfigVersion: number;
  /** Whether the product's own back end provides the market descriptions. */
  isTerminalOn: boolean;
};

export type ConnectionOptions = {
  getController(): PerpsController | undefined;
  getStreams(): PerpsStreamManager;
  getContext(): PerpsContext;
  /** Calls back whenever the context may have changed. */
  followContext(onChange: () => void): () => void;
};

type EnsureOptions = PerpsConnectOptions & { preserveCaches?: boolean };
/** Which received data to keep: all of it, or only what a screen shows. By default nothing. */
type KeepOptions = { preserveCaches?: boolean; preserveShown?: boolean };
/** The result of connecting, however many attempts it takes. */
type Outcome = { promise: Promise<void>; resolve(): void; reject(error: Error): void };
type Timer = ReturnType<typeof setTimeout>;

const IDLE: PerpsConnectionState = {
  isConnected: false,
  isConnecting: false,
  isInitialized: false,
  isDisconnecting: false,
  isInGracePeriod: false,
  error: null,
};
const NO_LINE: PerpsLineState = {
  connectionState: WebSocketConnectionState.Disconnected,
  reconnectionAttempt: 0,
  isOnline: true,
  isLive: false,
};
const STATE_FIELDS = Object.keys(IDLE) as (keyof PerpsConnectionState)[];
const LINE_FIELDS = Object.keys(NO_LINE) as (keyof PerpsLineState)[];
const CONTEXT_FIELDS = ['isAllowed', 'address', 'isTestnet', 'provider', 'hip3ConfigVersion'] as const;

/** Sources in the wallet's root, which keep the connection open without showing perps data. */
const ROOT_SOURCES: readonly string[] = [
  PERPS_CONNECTION_SOURCE.WALLET_ROOT_MOUNT,
  PERPS_CONNECTION_SOURCE.WALLET_ROOT_RETRY,
  PERPS_CONNECTION_SOURCE.WALLET_ROOT_FOREGROUND,
];
const SILENT_SOURCES: readonly string[] = [...ROOT_SOURCES, PERPS_CONNECTION_SOURCE.TUTORIAL_PRELOAD];
/** Failed connection attempts in a row before an error is shown, which takes about two seconds. */
const MAX_REFUSALS = 5;
/** Switching the account or network changes several fields one after the other. */
const CONTEXT_DEBOUNCE_MS = 100;

const log = (text: string, ...details: unknown[]) => DevLogger.log(`PerpsConnectionManager: ${text}`, ...details);

/**
 * Opens and closes the single connection to the exchange. Each perps screen calls `connect` once and `disconnect` once.
 * The connection is only open while the wallet is unlocked and basic functionality is on.
 */
export class ConnectionManager {
  readonly #options: ConnectionOptions;
  #state: PerpsConnectionState = IDLE;
  #line: PerpsLineState = NO_LINE;
  #unfollowLine: (() => void) | null = null;
  readonly #listeners = new Set<() => void>();
  #connectionRefCount = 0;
  /** How many of the references come from the wallet's root. */
  #rootHolds = 0;
  /** Incremented by every attempt and every cancellation, so that results of older attempts are ignored. */
  #attempt = 0;
  #outcome: Outcome | null = null;
  /** Fails the running attempt. */
  #fail: ((error: Error) => void) | null = null;
  #disconnectPromise: Promise<void> | null = null;
  #ensureConnectedPromise: Promise<void> | null = null;
  #pendingReconnectPromise: Promise<void> | null = null;
  #stopGracePeriod: (() => void) | null = null;
  #connectionTimeout: Timer | undefined;

  #stopMonitoring: (() => void) | null = null;
  #context: PerpsContext | undefined;
  #contextTimer: Timer | undefined;
  #pendingChange: 'connection' | 'account' | undefined;
  #wasOffline = false;
  #networkRestoreRetryTimer: Timer | undefined;
  #networkRestoreRetryCount = 0;

  #hasPreloaded = false;
  #isPreloading = false;
  #prewarmCleanups: (() => void)[] = [];
  #stopRestTimer: (() => void) | undefined;

  constructor(options: ConnectionOptions) {
    this.#options = options;
  }

  /** Returns the same object until something changes. */
  getConnectionState(): PerpsConnectionState {
    return this.#state;
  }

  /** The state of the socket, which may disconnect and reconnect while the connection is in use. */
  getLineState(): PerpsLineState {
    return this.#line;
  }

  /** Calls the listener after every change of either state. */
  subscribe(listener: () => void): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  #change(changes: Partial<PerpsConnectionState>): void {
    const state = { ...this.#state, ...changes };
    const hasChanged = STATE_FIELDS.some((field) => state[field] !== this.#state[field]);
    if (!hasChanged) return;
    this.#state = state;
    this.#tell();
  }

  #changeLine(changes: Partial<PerpsLineState>): void {
    const line = { ...this.#line, ...changes };
    line.isLive = line.isOnline && line.connectionState === WebSocketConnectionState.Connected;
    if (LINE_FIELDS.every((field) => line[field] === this.#line[field])) return;
    this.#line = line;
    this.#tell();
  }

  #tell(): void {
    for (const listener of [...this.#listeners]) listener();
  }

  isCurrentlyConnecting(): boolean {
    return this.#state.isConnecting;
  }

  getActiveProviderName(): string | undefined {
    return this.#options.getController()?.state.activeProvider;
  }

  /** Resolves or rejects with the current or next attempt. Also resolves when connecting is cancelled for good. */
  waitForConnection(): Promise<void> {
    if (this.#state.isConnected) return Promise.resolve();
    this.#outcome ??= createOutcome();
    return this.#outcome.promise;
  }

  #settle(error?: Error): void {
    const outcome = this.#outcome;
    this.#outcome = null;
    if (error) outcome?.reject(error);
    else outcome?.resolve();
  }

  /** Adds a reference to the connection and opens it if necessary. The reference stays when that fails. */
  async connect(options: PerpsConnectOptions = {}): Promise<void> {
    this.#connectionRefCount++;
    if (isRoot(options)) this.#rootHolds++;
    this.#cancelGracePeriod();
    this.#startStateMonitoring();
    // Clears an earlier error, which belongs to another caller.
    if (!isSilent(options) && !this.#state.isConnected) this.#change({ error: null });
    if (this.#state.isConnected) this.#preloadIfShown();
    await this.#open(options);
  }

  /** False if all references were released during an await, or if connecting is no longer allowed. */
  get #isWanted(): boolean {
    return this.#connectionRefCount > 0 && this.#options.getContext().isAllowed;
  }

  async #open(options: PerpsConnectOptions): Promise<void> {
    if (!this.#isWanted || (this.#state.isConnected && this.#state.isInitialized)) return;
    const outcome = this.waitForConnection();
    if (!this.#state.isConnecting) this.#begin();
    try {
      await outcome;
    } catch (error) {
      if (!isSilent(options) && !this.#state.isConnected) this.#change({ error: ensureError(error).message });
      throw error;
    }
  }

  #begin(): void {
    const attempt = ++this.#attempt;
    this.#change({ isConnecting: true });
    const finish = (error?: unknown) => {
      if (attempt !== this.#attempt) return;
      this.#stopConnecting();
      const hasFailed = error !== undefined;
      this.#change({
        isConnected: !hasFailed,
        isInitialized: !hasFailed,
        ...(!hasFailed && { error: null }),
      });
      if (!hasFailed) this.#onConnected();
      this.#settle(hasFailed ? ensureError(error) : undefined);
    };
    this.#fail = finish;
    const { ConnectionAttemptTimeoutMs: limitMs } = PERPS_CONSTANTS;
    log(`Starting ${limitMs}ms connection timeout`);
    this.#connectionTimeout = setTimeout(() => {
      log(`Connection timeout after ${limitMs}ms`);
      finish(perpsError(PERPS_ERROR_CODES.CONNECTION_TIMEOUT));
    }, limitMs);
    this.#initialize(() => attempt === this.#attempt).then(() => finish(), finish);
  }

  /** Also cancels the running attempt. */
  #stopConnecting(): void {
    this.#attempt++;
    this.#fail = null;
    this.#change({ isConnecting: false });
    clearTimeout(this.#connectionTimeout);
  }

  async #initialize(isLatest: () => boolean): Promise<void> {
    // A controller that is still disconnecting would disconnect the new provider too.
    await this.#disconnectPromise;
    const controller = this.#options.getController();
    if (!controller) throw perpsError(PERPS_ERROR_CODES.CLIENT_NOT_INITIALIZED);
    if (!isLatest()) return;
    // A socket that has given up never reconnects, so the provider is recreated.
    const isSpent = controller.getWebSocketConnectionState() === WebSocketConnectionState.Disconnected;
    if (isSpent && controller.getActiveProviderOrNull()) await controller.disconnect();
    if (!isLatest()) return;
    await controller.init();
    if (!isLatest()) return;
    const provider = controller.getActiveProvider();
    this.#followLine(controller);
    await provider.ping(PERPS_CONSTANTS.ConnectionTimeoutMs);
  }

  #onConnected(): void {
    this.#options.getStreams().resubscribe();
    this.#preloadIfShown();
  }

  #followLine(controller: PerpsController): void {
    this.#unfollowLine?.();
    this.#unfollowLine = controller.subscribeToConnectionState((connectionState, reconnectionAttempt) => {
      this.#changeLine({ connectionState, reconnectionAttempt });
      if (this.#state.isConnecting) {
        if (reconnectionAttempt >= MAX_REFUSALS) this.#fail?.(perpsError(PERPS_ERROR_CODES.CONNECTION_TIMEOUT));
      } else if (connectionState === WebSocketConnectionState.Connected) {
        // After a failed attempt the socket keeps retrying by itself.
        this.#open({ suppressError: true }).catch(() => {});
      }
    });
  }

  /**
   * Releases a reference. The connection stays open for a while after the last one. The wallet's root must pass its
   * source.
   */
  async disconnect({ source }: Pick<PerpsConnectOptions, 'source'> = {}): Promise<void> {
    this.#connectionRefCount = Math.max(0, this.#connectionRefCount - 1);
    if (isRoot({ source })) this.#rootHolds = Math.max(0, this.#rootHolds - 1);
    log(`Disconnection requested (refCount: ${this.#connectionRefCount})`);
    if (this.#connectionRefCount > 0) {
      if (!this.#isShown) this.#restLater();
      return;
    }
    if (this.#stopGracePeriod) return log('Already in grace period, keeping existing timer');
    // Even after a failed attempt there may be a provider whose socket keeps retrying.
    const hasProvider = this.#options.getController()?.getActiveProviderOrNull() != null;
    if (this.#state.isConnected || this.#state.isConnecting || hasProvider) {
      log('Starting grace period before disconnection');
      this.#scheduleGracePeriodDisconnection();
    } else this.#cleanupStateMonitoring();
  }

  /** Closes the connection for all callers, because the wallet's Engine is being destroyed. */
  async abandon(): Promise<void> {
    this.#connectionRefCount = 0;
    this.#rootHolds = 0;
    await this.#close();
  }

  #scheduleGracePeriodDisconnection(): void {
    const { ConnectionGracePeriodMs: graceMs } = PERPS_CONSTANTS;
    log(`Starting grace period for ${graceMs}ms`);
    this.#change({ isInGracePeriod: true });
    this.#stopGracePeriod = backgroundTimer.start(graceMs, () => {
      this.#stopGracePeriod = null;
      this.#change({ isInGracePeriod: false });
      // Screens left in the background keep showing their last data.
      this.#close({ preserveShown: true }).catch((error: unknown) =>
        report(error, 'scheduleGracePeriodDisconnection', 'Error performing actual disconnection'),
      );
    });
  }

  #cancelGracePeriod(): void {
    if (!this.#stopGracePeriod) return;
    this.#stopGracePeriod();
    this.#stopGracePeriod = null;
    this.#change({ isInGracePeriod: false });
    log('Grace period cancelled');
  }

  /** Closes without another attempt, so everyone waiting for one is released. */
  async #close(options: KeepOptions = {}): Promise<void> {
    const disconnection = this.#performActualDisconnection(options);
    this.#settle();
    await disconnection;
  }

  /** With `preserveCaches` the screens keep their data until newer data arrives. */
  async #performActualDisconnection(options: KeepOptions = {}): Promise<void> {
    this.#cancelGracePeriod();
    if (this.#connectionRefCount === 0) this.#cleanupStateMonitoring();
    this.#letGoOfStreams(options);
    this.#change({ isDisconnecting: true });
    const disconnection = (this.#options.getController()?.disconnect() ?? Promise.resolve()).finally(() => {
      if (this.#disconnectPromise !== disconnection) return;
      this.#disconnectPromise = null;
      this.#change({ isDisconnecting: false });
    });
    this.#disconnectPromise = disconnection;
    await disconnection;
  }

  #letGoOfStreams({ preserveCaches, preserveShown }: KeepOptions): void {
    this.#stopConnecting();
    this.#change({ isConnected: false, isInitialized: false });
    this.#unfollowLine?.();
    this.#unfollowLine = null;
    this.#changeLine({ connectionState: WebSocketConnectionState.Disconnected, reconnectionAttempt: 0 });
    this.cleanupPreloadedSubscriptions();
    clearPendingPerpsCufTraces();
    const streams = this.#options.getStreams();
    if (preserveCaches) streams.disconnectAll();
    else if (preserveShown) streams.rest();
    else streams.forgetEverything();
  }

  /** Opens a new connection for all callers. Concurrent calls share it. */
  ensureConnected(options: EnsureOptions = {}): Promise<void> {
    this.#ensureConnectedPromise ??= this.#performEnsureConnected(options).finally(() => {
      this.#ensureConnectedPromise = null;
    });
    return this.#ensureConnectedPromise;
  }

  async #performEnsureConnected({ source = 'ensure_connected', suppressError, preserveCaches }: EnsureOptions) {
    this.#cancelGracePeriod();
    this.#connectionRefCount = Math.max(1, this.#connectionRefCount);
    this.#startStateMonitoring();
    if (this.#state.isConnected || this.#state.isInitialized)
      await this.#performActualDisconnection({ preserveCaches });
    await this.#open({ source, suppressError });
  }

  /** Called when the app returns to the foreground. Keeps the connection if the exchange still answers. */
  async resumeFromForeground({
    source = PERPS_CONNECTION_SOURCE.WALLET_ROOT_FOREGROUND,
    suppressError = isSilent({ source }),
  }: PerpsConnectOptions = {}): Promise<void> {
    this.#cancelGracePeriod();
    this.#connectionRefCount = Math.max(1, this.#connectionRefCount);
    if (this.#state.isConnected && this.#state.isInitialized) {
      const isHealthy = (await this.#ping()) || (await this.#pingAgain());
      // The app went to the background again in the meantime.
      if (this.#connectionRefCount === 0) return;
      if (isHealthy) {
        if (!suppressError) this.#change({ error: null });
        this.#options.getStreams().resubscribe();
        return;
      }
    }
    await this.ensureConnected({ source, suppressError, preserveCaches: true });
  }

  async #ping(): Promise<boolean> {
    try {
      await this.#options.getController()?.getActiveProviderOrNull()?.ping();
      return this.#options.getController()?.getActiveProviderOrNull() != null;
    } catch {
      return false;
    }
  }

  async #pingAgain(): Promise<boolean> {
    await wait(PERPS_CONSTANTS.ForegroundPingRetryDelayMs);
    const isHealthy = await this.#ping();
    const outcome = isHealthy
      ? 'retry ping succeeded, connection healthy'
      : 'retry ping also failed, falling through to soft reconnect';
    log(`resumeFromForeground - ${outcome}`);
    return isHealthy;
  }

  /** Reconnects for the selected account and network. `force` cancels a running attempt instead of waiting for it. */
  async reconnectWithNewContext({
    force = false,
    ...options
  }: PerpsConnectOptions & { force?: boolean } = {}): Promise<void> {
    if (force) {
      log('Force reconnection - cancelling pending operations');
      this.#cancelGracePeriod();
      this.#stopConnecting();
      this.#pendingReconnectPromise = null;
    } else if (this.#state.isConnecting) {
      log('Waiting for pending initialization before reconnecting');
      await this.waitForConnection().catch(() => {});
      if (this.#state.isConnected) return;
    }
    if (!this.#pendingReconnectPromise) {
      const reconnection = this.#performReconnection(options).finally(() => {
        if (this.#pendingReconnectPromise === reconnection) this.#pendingReconnectPromise = null;
      });
      this.#pendingReconnectPromise = reconnection;
    }
    await this.#pendingReconnectPromise;
  }

  async #performReconnection(options: PerpsConnectOptions): Promise<void> {
    await this.#performActualDisconnection({ preserveCaches: true });
    if (!this.#isWanted) return;
    const id = startPerpsCufTrace({ name: TraceName.PerpsWebSocketReconnectToFreshData });
    watchPerpsCufAnyPositions(id);
    try {
      await this.#open(options);
    } catch (error) {
      endPerpsCufTrace({ id, data: { success: false, reason: PERPS_CUF_END_REASON.REQUEST_FAILED } });
      throw error;
    }
  }

  /** Reconnects if the exchange does not answer, or always with `force`. Rejects when that fails. */
  async validateAndReconnect(reason: string, force = false, { suppressError = true } = {}): Promise<void> {
    if (this.#connectionRefCount <= 0) return;
    // Returns the running attempt's result, so that a failure is not reported as a connection.
    if (this.#state.isConnecting) return this.waitForConnection();
    if (this.#state.isConnected && !force) {
      if (await this.#ping()) return log(`${reason} - connection healthy`);
      log(`${reason} - connection stale, triggering reconnection`);
    }
    await this.reconnectWithNewContext({ force: true, suppressError });
    log(`${reason} - reconnection successful`);
  }

  // Watches what the connection depends on, for as long as it has references.

  #startStateMonitoring(): void {
    if (this.#stopMonitoring) return;
    this.#context = this.#options.getContext();
    const unfollowContext = this.#options.followContext(() => this.#noteContext());
    const unfollowNetwork = reachability.subscribe((isOnline) => this.#noteNetwork(isOnline));
    this.#stopMonitoring = () => {
      unfollowContext();
      unfollowNetwork();
    };
  }

  #cleanupStateMonitoring(): void {
    this.#stopMonitoring?.();
    this.#stopMonitoring = null;
    this.#wasOffline = false;
    this.#cancelNetworkRestoreRetry();
    clearTimeout(this.#contextTimer);
    log('State monitoring cleaned up');
  }

  /** Clears data of the old account or network at once, and reconnects when all changes have arrived. */
  #noteContext(): void {
    const previous = this.#context;
    const context = this.#options.getContext();
    const has = (field: keyof PerpsContext) => previous?.[field] !== context[field];
    this.#context = context;
    const streams = this.#options.getStreams();
    // On a first start the flags arrive late, and the list loaded before them has no names or categories.
    if (has('isTerminalOn')) streams.marketData.resubscribe();
    if (!CONTEXT_FIELDS.some(has)) return;
    if (has('isAllowed')) {
      clearTimeout(this.#contextTimer);
      this.#pendingChange = undefined;
      const step = context.isAllowed ? this.#open({}) : this.#close();
      step.catch((error: unknown) => report(error, 'stateMonitoring', 'Error following the wallet'));
      return;
    }
    if (!context.isAllowed) return;
    if (has('isTestnet') || has('provider')) streams.forgetEverything();
    else if (has('address')) streams.forgetAccount();
    // The first connection already uses the new flags; the store only reports the change afterwards.
    const hasOldConfig = has('hip3ConfigVersion') && !this.#options.getController()?.hasCurrentHip3Config();
    const needsConnection = has('isTestnet') || has('provider') || hasOldConfig;
    if (!needsConnection && !has('address')) return;
    if (needsConnection || !this.#pendingChange) this.#pendingChange = needsConnection ? 'connection' : 'account';
    clearTimeout(this.#contextTimer);
    this.#contextTimer = setTimeout(() => {
      const change = this.#pendingChange;
      this.#pendingChange = undefined;
      this.#followContext(change).catch((error: unknown) =>
        report(error, 'stateMonitoring', 'Error reconnecting with the new context'),
      );
    }, CONTEXT_DEBOUNCE_MS);
  }

  async #followContext(change: 'connection' | 'account' | undefined): Promise<void> {
    const controller = this.#options.getController();
    const canStayOpen = change === 'account' && this.#state.isConnected;
    // New flags may arrive while an order is being sent, which would then fail.
    if (!canStayOpen && !controller?.isCurrentlyReinitializing()) await controller?.tradesSettled();
    // No screen needs a connection any more.
    if (this.#connectionRefCount === 0 && change === 'connection') return this.#close();
    // Each account has its own feeds, so the socket can stay open.
    if (change === 'account' && this.#state.isConnected) return this.#renewStreams();
    if (!controller?.isCurrentlyReinitializing()) {
      // A running attempt would connect to the old network or provider.
      return this.reconnectWithNewContext({ force: true });
    }
    // The controller is already creating the new connection.
    this.#letGoOfStreams({ preserveCaches: true });
    await this.#open({});
  }

  async #renewStreams(): Promise<void> {
    this.cleanupPreloadedSubscriptions();
    this.#options.getStreams().resubscribe();
    this.#preloadIfShown();
  }

  #noteNetwork(isOnline: boolean): void {
    this.#changeLine({ isOnline });
    if (!isOnline) {
      this.#wasOffline = true;
      this.#cancelNetworkRestoreRetry();
    } else if (this.#wasOffline) {
      this.#networkRestoreRetryCount = 0;
      void this.#attemptNetworkRestoreReconnect();
    }
  }

  async #attemptNetworkRestoreReconnect(): Promise<void> {
    const reason = 'PerpsConnectionManager.netInfoListener';
    this.#cancelNetworkRestoreRetry();
    try {
      await this.validateAndReconnect(reason, true);
      this.#wasOffline = false;
      this.#networkRestoreRetryCount = 0;
    } catch (error) {
      const { NetworkRestoreMaxRetries, NetworkRestoreRetryBaseMs } = PERPS_CONSTANTS;
      const count = ++this.#networkRestoreRetryCount;
      if (count >= NetworkRestoreMaxRetries) {
        report(error, 'netInfoListener', 'Network restore reconnection failed after max retries');
        return;
      }
      const delayMs = NetworkRestoreRetryBaseMs * count;
      log(`Network restore retry ${count} in ${delayMs}ms`);
      // This attempt may be shared with a second "online" event that has set its own timer.
      this.#cancelNetworkRestoreRetry();
      this.#networkRestoreRetryTimer = setTimeout(() => this.#attemptNetworkRestoreReconnect(), delayMs);
    }
  }

  #cancelNetworkRestoreRetry(): void {
    clearTimeout(this.#networkRestoreRetryTimer);
    this.#networkRestoreRetryTimer = undefined;
  }

  // Subscriptions opened ahead of the screens, so that these find their data.

  /** Whether a screen uses the connection, not only the wallet's root. */
  get #isShown(): boolean {
    return this.#connectionRefCount > this.#rootHolds;
  }

  /** The prices of all markets cost data and battery, so they are only loaded when perps are shown. */
  #preloadIfShown(): void {
    this.#stopRestTimer?.();
    if (this.#isShown) void this.preloadSubscriptions();
  }

  #restLater(): void {
    this.#stopRestTimer?.();
    this.#stopRestTimer = backgroundTimer.start(PERPS_CONSTANTS.ConnectionGracePeriodMs, () => {
      if (!this.#isShown) this.cleanupPreloadedSubscriptions();
    });
  }

  async preloadSubscriptions(): Promise<void> {
    if (this.#hasPreloaded || this.#isPreloading) return log('Already pre-loaded or preloading, skipping');
    this.#isPreloading = true;
    this.#hasPreloaded = true;
    log('Pre-loading WebSocket subscriptions via StreamManager');
    const cleanups = this.#prewarmCleanups;
    try {
      const { positions, orders, account, marketData, oiCaps, fills, prices } = this.#options.getStreams();
      for (const channel of [positions, orders, account, marketData, oiCaps, fills]) cleanups.push(channel.prewarm());
      const cleanupPrices = await prices.prewarm();
      // The connection may have been closed in the meantime.
      if (cleanups === this.#prewarmCleanups) cleanups.push(cleanupPrices);
      else cleanupPrices();
      await wait(PERPS_CONSTANTS.InitialDataDelayMs);
      log('Pre-loading complete with persistent subscriptions');
    } catch (error) {
      if (cleanups === this.#prewarmCleanups) this.#hasPreloaded = false;
      report(error, 'preloadSubscriptions', 'Error pre-loading subscriptions');
    } finally {
      if (cleanups === this.#prewarmCleanups) this.#isPreloading = false;
    }
  }

  cleanupPreloadedSubscriptions(): void {
    const cleanups = this.#prewarmCleanups;
    this.#prewarmCleanups = [];
    this.#hasPreloaded = false;
    this.#isPreloading = false;
    if (cleanups.length === 0) {
      log('No pre-warm subscriptions to cleanup');
      return;
    }
    log(`Cleaning up ${cleanups.length} pre-warm subscriptions`);
    for (const cleanup of cleanups) {
      try {
        cleanup();
      } catch (error) {
        log('Error during pre-warm cleanup', error);
      }
    }
    log('Pre-warm cleanup complete');
  }
}

const isRoot = ({ source = PERPS_CONNECTION_SOURCE.UNSPECIFIED }: PerpsConnectOptions): boolean =>
  ROOT_SOURCES.includes(source);

const isSilent = ({ source = PERPS_CONNECTION_SOURCE.UNSPECIFIED, suppressError }: PerpsConnectOptions): boolean =>
  suppressError ?? SILENT_SOURCES.includes(source);

function report(error: unknown, operation: string, message: string): void {
  const name = `PerpsConnectionManager.${operation}`;
  AppLogger.error(ensureError(error, name), {
    tags: { feature: PERPS_CONSTANTS.FeatureName },
    context: { name, data: { message } },
  });
}

function createOutcome(): Outcome {
  const outcome: Outcome = { promise: Promise.resolve(), resolve() {}, reject() {} };
  outcome.promise = new Promise((resolve, reject) => Object.assign(outcome, { resolve, reject }));
  // Avoids an unhandled rejection when nothing waits for the result any more.
  outcome.promise.catch(() => {});
  return outcome;
}
