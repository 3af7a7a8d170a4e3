/*
 * Builds the providers, keeps them in a map and decides which one answers calls. Initialization is
 * shared: callers that arrive while it runs get the same promise, and a run counter lets a
 * disconnect or network switch make a running one stale. A switch takes the providers down,
 * changes the network and starts again, while `init` and `disconnect` wait for it and the active
 * provider is withheld. Reads that need no initialized registry can go through a separate
 * standalone provider, which is replaced when the network or market settings change and is
 * disconnected after its pending reads end.
 */
import { isObject } from '@nembra/primitives';
import { AggregatedPerpsProvider } from '../aggregated/AggregatedPerpsProvider';
import { WebSocketConnectionState } from '../constants/connection';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { PROVIDER_CONFIG } from '../constants/perpsConfig';
import { HyperLiquidProvider } from '../hyperliquid/HyperLiquidProvider';
import type { PerpsHip3Config } from '../types/context';
import type { PerpsProviderClass } from '../types/platform';
import type { PerpsConnectionListener, PerpsProvider, Unsubscribe } from '../types/provider';
import type { PerpsOutcome, PerpsProviderId } from '../types/records';
import { ensureError, perpsError } from '../utils/errors';
import { createPerpsWallet } from './createPerpsWallet';
import { type PerpsHost, reportError } from './host';
import { getPerpsNetwork, InitializationState } from './state';

type Options = {
  /** Updates and returns the settings, before a provider is built with them. */
  readHip3Config(): PerpsHip3Config;
  /**
   * Called after a run has succeeded and is still current, not after a failed or stale one.
   */
  onInitialized(): void;
  /**
   * Called twice in each `disconnect`, before and after waiting for a switch, so it has to bear
   * repetition.
   */
  onDisconnected(): void;
  /**
   * Called after a successful switch and also after a failed one, once the return to the old
   * network has been tried.
   */
  onToggled(): void;
};

/**
 * The network and settings version are those the provider was built for; a mismatch with the state
 * means it has to be replaced.
 */
type Standalone = { provider: PerpsProvider; isTestnet: boolean; hip3ConfigVersion: number };

/** Creates and disconnects the providers, and chooses the active one. */
export class ProviderRegistry {
  readonly providers = new Map<PerpsProviderId, PerpsProvider>();
  /**
   * Either an entry of the map or an aggregated provider built over the map.
   */
  activeProviderInstance: PerpsProvider | null = null;
  isInitialized = false;
  readonly #host: PerpsHost;
  readonly #options: Options;
  /**
   * Kept after success, cleared after a failure so that a retry is possible, and cleared by
   * `#letGo`.
   */
  #initialization: Promise<void> | null = null;
  /** Incremented to invalidate an initialization that is under way. */
  #run = 0;
  /** The `hip3ConfigVersion` that the providers were built with. */
  #builtConfigVersion: number | undefined;
  #toggle: Promise<unknown> | null = null;
  #standalone: Standalone | null = null;
  /**
   * The unfinished reads of each standalone provider. They are kept apart from `#standalone`
   * because a replaced provider can still have reads running.
   */
  readonly #standaloneOperations = new Map<PerpsProvider, Set<Promise<unknown>>>();

  constructor(host: PerpsHost, options: Options) {
    this.#host = host;
    this.#options = options;
  }

  get isReinitializing(): boolean {
    return this.#toggle !== null;
  }

  /** The current or finished initialization, if one has begun. */
  get starting(): Promise<void> | null {
    return this.#initialization;
  }

  /** Whether the providers were built with the markets that the flags list now. */
  get hasCurrentHip3Config(): boolean {
    return this.#builtConfigVersion === this.#host.state.hip3ConfigVersion;
  }

  /** During a network switch, waits for it and then initializes on the new network. */
  async init(): Promise<void> {
    // Without a switch nothing is awaited, so that a `disconnect` right after this call finds the initialization and
    // ends it.
    while (this.#toggle) await this.#toggle;
    await this.#start();
  }

  /**
   * Doesn't wait for a switch, unlike `init`. `#performToggle` calls this while `#toggle` is set,
   * and would wait for itself forever through `init`.
   */
  #start(): Promise<void> {
    if (this.isInitialized) return Promise.resolve();
    if (this.#initialization) return this.#initialization;
    // A failed run is recorded in the state and still resolves, so callers have to check
    // `isInitialized`. The identity comparison keeps an old run from clearing the promise of a
    // newer one.
    const initialization = this.#performInitialization().finally(() => {
      // Lets the next call try again.
      if (!this.isInitialized && this.#initialization === initialization) this.#initialization = null;
    });
    this.#initialization = initialization;
    return initialization;
  }

  async #performInitialization(): Promise<void> {
    const run = ++this.#run;
    this.#host.update((state) => {
      state.initializationAttempts++;
    });
    try {
      // A failed run leaves its providers in the map. The next run takes them out here and
      // disconnects them, which after a failed switch means those of the other network.
      const left = [...this.providers.values()];
      this.providers.clear();
      this.providers.set('hyperliquid', this.#createHyperLiquidProvider());
      // Read after the provider is built, since `readHip3Config` can change the version on the
      // way.
      this.#builtConfigVersion = this.#host.state.hip3ConfigVersion;
      if (this.isMYXProviderEnabled()) await this.#loadMYXProvider(run);
      await this.#disconnectAll(left);
      // A disconnect or switch may have happened during the awaits. Going on would make a provider
      // active that has already been let go.
      if (run !== this.#run) return;
      this.#assignActiveProvider();
      this.isInitialized = true;
      this.#host.update((state) => {
        state.initializationState = InitializationState.Initialized;
        state.initializationError = null;
      });
    } catch (error) {
      // A stale run must not mark the state as failed, because a newer run may own it by now.
      if (run !== this.#run) return;
      reportError(this.#host, error, 'performInitialization');
      this.#host.update((state) => {
        state.initializationState = InitializationState.Failed;
        state.initializationError = ensureError(error).message;
      });
      return;
    }
    // Outside the `try`, so an error thrown by the callback isn't recorded as a failed
    // initialization.
    this.#options.onInitialized();
  }

  #createHyperLiquidProvider(): HyperLiquidProvider {
    const { infrastructure, clientConfig, state } = this.#host;
    const { enabled, allowlistMarkets, blocklistMarkets } = this.#options.readHip3Config();
    const { builderAddressMainnet, builderAddressTestnet } = clientConfig.providerCredentials.hyperliquid;
    // A builder address that isn't set becomes undefined instead of an object without a usable
    // address.
    const toBuilder = (address: string) => (address ? { address: address as `0x${string}` } : undefined);
    return new HyperLiquidProvider({
      infrastructure,
      wallet: createPerpsWallet(this.#host),
      isTestnet: state.isTestnet,
      ...clientConfig.hyperliquid,
      builders: { mainnet: toBuilder(builderAddressMainnet), testnet: toBuilder(builderAddressTestnet) },
      hip3Enabled: enabled,
      allowlistMarkets,
      blocklistMarkets,
    });
  }

  isMYXProviderEnabled(): boolean {
    const { clientConfig, infrastructure, messenger } = this.#host;
    const { enabled, appIdTestnet, appIdMainnet } = clientConfig.providerCredentials.myx;
    // Local settings are enough to enable MYX; the remote flag is asked just when none is set. If
    // that flag can't be read, MYX counts as disabled.
    if (enabled || appIdTestnet || appIdMainnet) return true;
    try {
      const { perpsMyxProviderEnabled } = messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags;
      return infrastructure.featureFlags.validateVersionGated(perpsMyxProviderEnabled) ?? false;
    } catch {
      return false;
    }
  }

  async #loadMYXProvider(run: number): Promise<void> {
    const { loadMYXProvider } = this.#host.clientConfig;
    try {
      // Uses the code of a missing module, so that an absent loader is logged and skipped in the
      // same way instead of being reported as an error.
      if (!loadMYXProvider) throw Object.assign(new Error('No MYX provider'), { code: 'MODULE_NOT_FOUND' });
      const MYXProvider = await loadMYXProvider();
      // Loading can outlast the run. A provider added late would land in a map that was already
      // cleared or belongs to a newer run.
      if (run === this.#run) this.registerMYXProvider(MYXProvider);
    } catch (error) {
      // The error ends here, so initialization goes on with HyperLiquid alone.
      this.handleMYXImportError(error);
    }
  }

  registerMYXProvider(MYXProvider: PerpsProviderClass): void {
    const { clientConfig, infrastructure, messenger, state } = this.#host;
    const isTestnet = PROVIDER_CONFIG.MYX_TESTNET_ONLY || state.isTestnet;
    const { myx } = clientConfig.providerCredentials;
    // On testnet just the testnet value is used. Otherwise the mainnet value comes first and the
    // testnet value stands in when it isn't set.
    const pick = (mainnet: string, testnet: string) => (isTestnet ? testnet : mainnet || testnet);
    const myxAuthConfig = {
      appId: pick(myx.appIdMainnet, myx.appIdTestnet),
      apiSecret: pick(myx.apiSecretMainnet, myx.apiSecretTestnet),
      brokerAddress: pick(myx.brokerAddressMainnet, myx.brokerAddressTestnet),
    };
    const options = { isTestnet, platformDependencies: infrastructure, messenger, myxAuthConfig };
    this.providers.set('myx', new MYXProvider(options));
    this.#log('PerpsController: MYX provider registered', { isTestnet });
  }

  handleMYXImportError(error: unknown): void {
    if (isObject(error) && error.code === 'MODULE_NOT_FOUND') {
      this.#log('PerpsController: MYX provider module not available, skipping registration');
    } else {
      reportError(this.#host, error, 'createProviders.myx');
    }
  }

  #assignActiveProvider(): void {
    const { state, update } = this.#host;
    const hyperliquid = this.providers.get('hyperliquid');
    // HyperLiquid is required even when another provider is wanted, because it is the fallback and
    // the aggregated default.
    if (!hyperliquid) throw new Error('HyperLiquid provider not registered — cannot assign active provider');
    const wanted = state.activeProvider;
    if (wanted === 'aggregated') {
      const { infrastructure } = this.#host;
      this.activeProviderInstance = new AggregatedPerpsProvider({
        providers: this.providers,
        defaultProvider: 'hyperliquid',
        infrastructure,
      });
      const providers = [...this.providers.keys()];
      this.#log('PerpsController: Using aggregated provider (multi-provider)', { providers });
      return;
    }
    if (wanted !== 'hyperliquid' && wanted !== 'myx') {
      throw new Error(
        `Unsupported provider: ${wanted}. Currently only 'hyperliquid', 'myx', and 'aggregated' are supported.`,
      );
    }
    const provider = this.providers.get(wanted);
    if (!provider) {
      this.#log('PerpsController: MYX provider not available, falling back to hyperliquid');
      // Just MYX can be missing at this point. Writing the fallback into the state keeps it in
      // line with the instance, and lets `switchProvider` notice that its choice was not met.
      update((draft) => {
        draft.activeProvider = 'hyperliquid';
      });
    }
    this.activeProviderInstance = provider ?? hyperliquid;
    this.#log(`PerpsController: Using direct provider (${this.activeProviderInstance.protocolId})`);
  }

  /** The provider whose ledger lists deposits and withdrawals. */
  getLedgerProvider(): PerpsProvider | null {
    // HyperLiquid is returned even while MYX is active, but null as long as no provider is active.
    return (this.getActiveProviderOrNull() && this.providers.get('hyperliquid')) ?? null;
  }

  /** The active provider, or in aggregated mode every provider behind it. */
  getSources(): (readonly [PerpsProviderId, PerpsProvider])[] {
    const active = this.getActiveProviderOrNull();
    if (!active) return [];
    return active.protocolId === 'aggregated' ? [...this.providers] : [[active.protocolId, active]];
  }

  /** Writes the reason into the state when it fails: use `getActiveProviderOrNull` while rendering. */
  getActiveProvider(): PerpsProvider {
    const { initializationState } = this.#host.state;
    // Tested first because a switch also clears `isInitialized`, and callers would otherwise get
    // the less precise code.
    if (this.isReinitializing) return this.#refuse(PERPS_ERROR_CODES.CLIENT_REINITIALIZING);
    // Both are needed: `#letGo` clears the field but leaves `initializationState` as it was.
    if (initializationState !== InitializationState.Initialized || !this.isInitialized) {
      return this.#refuse(PERPS_ERROR_CODES.CLIENT_NOT_INITIALIZED);
    }
    return this.activeProviderInstance ?? this.#refuse(PERPS_ERROR_CODES.PROVIDER_NOT_AVAILABLE);
  }

  getActiveProviderOrNull(): PerpsProvider | null {
    return this.isInitialized && !this.isReinitializing ? this.activeProviderInstance : null;
  }

  #refuse(code: Parameters<typeof perpsError>[0]): never {
    this.#host.update((state) => {
      state.lastError = code;
      state.lastUpdateTimestamp = Date.now();
    });
    throw perpsError(code);
  }

  async switchProvider(providerId: PerpsProviderId): Promise<PerpsOutcome & { providerId: PerpsProviderId }> {
    const { state, update } = this.#host;
    const previous = state.activeProvider;
    const choose = (chosen: PerpsProviderId) =>
      update((draft) => {
        // Account data belongs to the provider it came from, so it is dropped on a real change and
        // kept when the same provider is chosen again.
        if (draft.activeProvider !== chosen) draft.accountState = null;
        draft.activeProvider = chosen;
      });
    if (this.isReinitializing) {
      return { success: false, providerId: previous, error: PERPS_ERROR_CODES.CLIENT_REINITIALIZING };
    }
    choose(providerId);
    try {
      // `#assignActiveProvider` reads the choice from the state, so it has to be stored first.
      // Before initialization storing it is all that happens, and the next run applies it.
      if (this.isInitialized) this.#assignActiveProvider();
    } catch (error) {
      choose(previous);
      return { success: false, providerId: previous, error: ensureError(error).message };
    }
    // Read again because the assignment may have fallen back. Asking for 'myx' when it isn't
    // registered ends with 'hyperliquid' in the state and a result without success that names
    // 'hyperliquid'.
    const { activeProvider } = this.#host.state;
    if (activeProvider === providerId) return { success: true, providerId };
    return { success: false, providerId: activeProvider, error: PERPS_ERROR_CODES.PROVIDER_NOT_AVAILABLE };
  }

  async toggleTestnet(): Promise<PerpsOutcome & { isTestnet: boolean }> {
    const { isTestnet } = this.#host.state;
    if (this.isReinitializing) {
      this.#log('PerpsController: Already reinitializing, skipping toggle');
      return { success: false, isTestnet, error: PERPS_ERROR_CODES.CLIENT_REINITIALIZING };
    }
    const toggle = this.#performToggle(!isTestnet);
    this.#toggle = toggle;
    const result = await toggle;
    // Cleared before the retry below, so an `init` that was waiting can join that run.
    this.#toggle = null;
    // Without an initialized network the perps screens would not work until they are reopened.
    if (!result.success) await this.#start();
    // Comes after the retry, and `result` still tells of the failed switch even if the old network
    // started again.
    this.#options.onToggled();
    return result;
  }

  async #performToggle(isTestnet: boolean): Promise<PerpsOutcome & { isTestnet: boolean }> {
    const choose = (isChosen: boolean) =>
      this.#host.update((state) => {
        state.isTestnet = isChosen;
        state.accountState = null;
      });
    try {
      // The provider that placed the chase orders on the old network has to end them.
      await this.#letGo();
      choose(isTestnet);
      const [from, to] = [!isTestnet, isTestnet].map((isOne) => getPerpsNetwork({ isTestnet: isOne }));
      this.#log('PerpsController: Network toggle initiated', { from, to, timestamp: new Date().toISOString() });
      await this.#start();
      // `#start` doesn't reject when initialization fails, so the failure is turned into an error
      // here to reach the `catch`.
      if (!this.isInitialized) {
        throw new Error(this.#host.state.initializationError ?? 'Network toggle initialization failed');
      }
      this.#log('PerpsController: Network toggle completed', {
        newNetwork: to,
        isTestnet,
        timestamp: new Date().toISOString(),
      });
      return { success: true, isTestnet };
    } catch (error) {
      // Goes back to the old network and clears the account data again, since the failed attempt
      // may have filled it for the other one.
      choose(!isTestnet);
      const { message } = ensureError(error, 'PerpsController.toggleTestnet');
      return { success: false, isTestnet: !isTestnet, error: message };
    }
  }

  async disconnect(): Promise<void> {
    this.#log('PerpsController: Disconnecting provider to cleanup subscriptions', {
      timestamp: new Date().toISOString(),
    });
    this.#options.onDisconnected();
    // Without a switch nothing is awaited, so that an `init` right after this call is not ended by it.
    while (this.#toggle) await this.#toggle;
    // A switch that ended in the meantime may have run `onInitialized`, so what that set up has to
    // be cleaned up as well.
    this.#options.onDisconnected();
    await this.#letGo();
  }

  /** Removes the providers first, so that none is returned while it disconnects. */
  async #letGo(): Promise<void> {
    // Everything up to the first await happens at once, so an `init` called right after this
    // begins a new run with its own providers.
    this.#run++;
    this.isInitialized = false;
    this.#initialization = null;
    this.activeProviderInstance = null;
    const left = [...this.providers.values()];
    this.providers.clear();
    await Promise.all([this.#disconnectAll(left), this.cleanupStandaloneProvider()]);
  }

  async #disconnectAll(providers: readonly PerpsProvider[]): Promise<void> {
    const disconnectOne = async (provider: PerpsProvider) => {
      try {
        const { success, error } = await provider.disconnect();
        // An unsuccessful result is handled like a thrown error. Each failure is caught and
        // reported on its own, so one provider can't keep the others from disconnecting.
        if (!success) throw new Error(error);
      } catch (error) {
        reportError(this.#host, error, 'disconnect', { provider: provider.protocolId });
      }
    };
    await Promise.all(providers.map(disconnectOne));
  }

  async reconnect(): Promise<void> {
    this.#log('[PerpsController] reconnect() called');
    try {
      // Throws when no provider is ready, which the `catch` reports, so the caller sees no
      // rejection.
      const provider = this.getActiveProvider();
      if (!provider.reconnect) {
        this.#log('[PerpsController] Provider does not support reconnect()');
        return;
      }
      this.#log('[PerpsController] Delegating to provider.reconnect()');
      await provider.reconnect();
      this.#log('[PerpsController] provider.reconnect() completed');
    } catch (error) {
      reportError(this.#host, error, 'reconnect', { operation: 'websocket_reconnect' });
    }
  }

  getWebSocketConnectionState(): WebSocketConnectionState {
    return this.getActiveProviderOrNull()?.getWebSocketConnectionState?.() ?? WebSocketConnectionState.Disconnected;
  }

  subscribeToConnectionState(listener: PerpsConnectionListener): Unsubscribe {
    const provider = this.getActiveProviderOrNull();
    if (provider?.subscribeToConnectionState) return provider.subscribeToConnectionState(listener);
    // Without a provider that offers subscriptions, the listener is called once, before this
    // method returns, and isn't attached to a provider that becomes active later.
    listener(this.getWebSocketConnectionState(), 0);
    return () => {};
  }

  /** Reads with the active provider, or without one through a provider that only serves such reads. */
  readStandalone<Answer>(read: (provider: PerpsProvider) => Promise<Answer>): Promise<Answer> {
    const active = this.getActiveProviderOrNull();
    if (active) return read(active);
    const provider = this.#getStandaloneProvider();
    const operations = this.#standaloneOperations.get(provider) ?? new Set();
    this.#standaloneOperations.set(provider, operations);
    // The tracked promise is the one that removes itself, so cleanup also waits for this step. The
    // callback runs later, when `operation` has been assigned.
    const operation: Promise<Answer> = read(provider).finally(() => {
      operations.delete(operation);
      if (operations.size === 0) this.#standaloneOperations.delete(provider);
    });
    operations.add(operation);
    return operation;
  }

  #getStandaloneProvider(): PerpsProvider {
    const { isTestnet, hip3ConfigVersion } = this.#host.state;
    const known = this.#standalone;
    if (known?.isTestnet === isTestnet && known.hip3ConfigVersion === hip3ConfigVersion) return known.provider;
    // Not awaited, so the new read isn't held up by old ones. The cleanup sets `#standalone` to
    // null before its first await and so can't erase the provider stored below.
    if (known) void this.cleanupStandaloneProvider();
    const provider = this.#createHyperLiquidProvider();
    // The version is read again because building the provider may have changed it. With the
    // earlier value, the next call would find a mismatch and build another provider.
    this.#standalone = { provider, isTestnet, hip3ConfigVersion: this.#host.state.hip3ConfigVersion };
    return provider;
  }

  async cleanupStandaloneProvider(): Promise<void> {
    const provider = this.#standalone?.provider;
    this.#standalone = null;
    if (!provider) return;
    // Disconnecting earlier would cut off running reads. `allSettled` also waits past failed ones,
    // whose errors go to their own callers.
    await Promise.allSettled(this.#standaloneOperations.get(provider) ?? []);
    await this.#disconnectAll([provider]);
  }

  #log(message: string, data?: object): void {
    this.#host.infrastructure.debugLogger.log(message, data);
  }
}
