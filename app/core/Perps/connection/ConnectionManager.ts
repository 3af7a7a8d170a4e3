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

/** For whom the connection stands. `isAllowed` is false while the wallet is locked or may ask nobody for anything. */
export type PerpsContext = {
  isAllowed: boolean;
  address: string | undefined;
  isTestnet: boolean;
  provider: PerpsProviderId | undefined;
  hip3ConfigVersion: number;
  /** Whether the markets are described by the product's own back end. */
  isTerminalOn: boolean;
};

export type ConnectionOptions = {
  getController(): PerpsController | undefined;
  getStreams(): PerpsStreamManager;
  getContext(): PerpsContext;
  /** Calls whenever the context may have changed. */
  followContext(onChange: () => void): () => void;
};

type EnsureOptions = PerpsConnectOptions & { preserveCaches?: boolean };
/** What is kept of what was received: all, or only what somebody shows. Otherwise nothing. */
type KeepOptions = { preserveCaches?: boolean; preserveShown?: boolean };
/** How the connection comes about, whichever attempt decides it. */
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

/** The wallet's root, which holds the connection without showing anything of perps. */
const ROOT_SOURCES: readonly string[] = [
  PERPS_CONNECTION_SOURCE.WALLET_ROOT_MOUNT,
  PERPS_CONNECTION_SOURCE.WALLET_ROOT_RETRY,
  PERPS_CONNECTION_SOURCE.WALLET_ROOT_FOREGROUND,
];
const SILENT_SOURCES: readonly string[] = [...ROOT_SOURCES, PERPS_CONNECTION_SOURCE.TUTORIAL_PRELOAD];
/** So often in a row the exchange may turn the line away before that is told. It takes some two seconds. */
const MAX_REFUSALS = 5;
/** A switch of the account or network changes several things one after the other. */
const CONTEXT_DEBOUNCE_MS = 100;

const log = (text: string, ...details: unknown[]) => DevLogger.log(`PerpsConnectionManager: ${text}`, ...details);

/**
 * Says when the one connection to the exchange opens and closes. Whoever shows perps holds it by `connect` and lets go by
 * `disconnect`, once each. It stands only while the wallet is unlocked and may ask others.
 */
export class ConnectionManager {
  readonly #options: ConnectionOptions;
  #state: PerpsConnectionState = IDLE;
  #line: PerpsLineState = NO_LINE;
  #unfollowLine: (() => void) | null = null;
  readonly #listeners = new Set<() => void>();
  #connectionRefCount = 0;
  /** How many of them are the wallet's root. */
  #rootHolds = 0;
  /** Raised with every attempt and whenever one is given up: what an older one brings is of no interest. */
  #attempt = 0;
  #outcome: Outcome | null = null;
  /** Ends the attempt that runs with an error. */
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

  /** The same record for as long as nothing changes. */
  getConnectionState(): PerpsConnectionState {
    return this.#state;
  }

  /** How the line itself does, which may break and come back while the connection is held. */
  getLineState(): PerpsLineState {
    return this.#line;
  }

  /** Calls after every change of either. */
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

  /** Ends with the attempt that runs or comes next. One that is given up for good ends it without a word. */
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

  /** Takes a hold on the connection, and opens it if need be. The hold stays when that fails. */
  async connect(options: PerpsConnectOptions = {}): Promise<void> {
    this.#connectionRefCount++;
    if (isRoot(options)) this.#rootHolds++;
    this.#cancelGracePeriod();
    this.#startStateMonitoring();
    // What went wrong for somebody else before is not the answer.
    if (!isSilent(options) && !this.#state.isConnected) this.#change({ error: null });
    if (this.#state.isConnected) this.#preloadIfShown();
    await this.#open(options);
  }

  /** Whoever held it may have left while something else was waited for. */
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

  /** Also gives up the attempt that runs. */
  #stopConnecting(): void {
    this.#attempt++;
    this.#fail = null;
    this.#change({ isConnecting: false });
    clearTimeout(this.#connectionTimeout);
  }

  async #initialize(isLatest: () => boolean): Promise<void> {
    // The controller would take its last provider down with the new one.
    await this.#disconnectPromise;
    const controller = this.#options.getController();
    if (!controller) throw perpsError(PERPS_ERROR_CODES.CLIENT_NOT_INITIALIZED);
    if (!isLatest()) return;
    // A line that has given up never comes back: it takes a new one.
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
        // After a failure the line goes on trying by itself.
        this.#open({ suppressError: true }).catch(() => {});
      }
    });
  }

  /** Lets go. The connection stays open for a while after the last holder has left. The root says that it is the root. */
  async disconnect({ source }: Pick<PerpsConnectOptions, 'source'> = {}): Promise<void> {
    this.#connectionRefCount = Math.max(0, this.#connectionRefCount - 1);
    if (isRoot({ source })) this.#rootHolds = Math.max(0, this.#rootHolds - 1);
    log(`Disconnection requested (refCount: ${this.#connectionRefCount})`);
    if (this.#connectionRefCount > 0) {
      if (!this.#isShown) this.#restLater();
      return;
    }
    if (this.#stopGracePeriod) return log('Already in grace period, keeping existing timer');
    // After a failure too there is a provider, whose line goes on trying.
    const hasProvider = this.#options.getController()?.getActiveProviderOrNull() != null;
    if (this.#state.isConnected || this.#state.isConnecting || hasProvider) {
      log('Starting grace period before disconnection');
      this.#scheduleGracePeriodDisconnection();
    } else this.#cleanupStateMonitoring();
  }

  /** Ends it for all who hold it: the wallet's Engine is about to go. */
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
      // Screens that wait behind for the user's return show what they had.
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

  /** No other attempt follows: those who wait for one are let go. */
  async #close(options: KeepOptions = {}): Promise<void> {
    const disconnection = this.#performActualDisconnection(options);
    this.#settle();
    await disconnection;
  }

  /** With `preserveCaches` the screens keep what they show until there is something newer. */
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

  /** Makes a fresh connection for all who hold it. Who asks meanwhile shares it. */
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

  /** The app is back. The connection stays if it still answers. */
  async resumeFromForeground({
    source = PERPS_CONNECTION_SOURCE.WALLET_ROOT_FOREGROUND,
    suppressError = isSilent({ source }),
  }: PerpsConnectOptions = {}): Promise<void> {
    this.#cancelGracePeriod();
    this.#connectionRefCount = Math.max(1, this.#connectionRefCount);
    if (this.#state.isConnected && this.#state.isInitialized) {
      const isHealthy = (await this.#ping()) || (await this.#pingAgain());
      // The app has been left again.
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

  /** Connects anew, for whoever is selected now. With `force` nothing that runs is waited for. */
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

  /** Connects anew if the exchange does not answer, or in any case with `force`. Fails when it cannot. */
  async validateAndReconnect(reason: string, force = false, { suppressError = true } = {}): Promise<void> {
    if (this.#connectionRefCount <= 0) return;
    // Its outcome is the answer: a failure must not pass for a connection.
    if (this.#state.isConnecting) return this.waitForConnection();
    if (this.#state.isConnected && !force) {
      if (await this.#ping()) return log(`${reason} - connection healthy`);
      log(`${reason} - connection stale, triggering reconnection`);
    }
    await this.reconnectWithNewContext({ force: true, suppressError });
    log(`${reason} - reconnection successful`);
  }

  // What the connection depends on. It is watched for as long as anybody holds it.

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

  /** What belonged to the old context is gone at once; the new one is asked for when all has changed. */
  #noteContext(): void {
    const previous = this.#context;
    const context = this.#options.getContext();
    const has = (field: keyof PerpsContext) => previous?.[field] !== context[field];
    this.#context = context;
    const streams = this.#options.getStreams();
    // On a new phone the flags come late, and the list that is shown has neither names nor kinds.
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
    // The first start reads the flags itself, and the store hears of it when the line is being opened with them.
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
    // Nobody needs a line to the new one.
    if (this.#connectionRefCount === 0 && change === 'connection') return this.#close();
    // The feeds of an account are its own: the line stays as it is.
    if (change === 'account' && this.#state.isConnected) return this.#renewStreams();
    // An attempt that runs was begun for the old one.
    if (!this.#options.getController()?.isCurrentlyReinitializing()) {
      return this.reconnectWithNewContext({ force: true });
    }
    // The controller is making the new connection itself.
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
      // Two returns of the network may have shared this attempt.
      this.#cancelNetworkRestoreRetry();
      this.#networkRestoreRetryTimer = setTimeout(() => this.#attemptNetworkRestoreReconnect(), delayMs);
    }
  }

  #cancelNetworkRestoreRetry(): void {
    clearTimeout(this.#networkRestoreRetryTimer);
    this.#networkRestoreRetryTimer = undefined;
  }

  // What is asked for ahead of the single screens, so that each finds it.

  /** Whether anybody but the wallet's root holds the connection. */
  get #isShown(): boolean {
    return this.#connectionRefCount > this.#rootHolds;
  }

  /** Every market's price costs data and battery: whoever never opens perps is spared it. */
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
      // Meanwhile the connection may have been given up.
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
  // Whoever waited may have left.
  outcome.promise.catch(() => {});
  return outcome;
}
