/*
 * Puts one controller in front of the parts that trade, read markets, move money, watch the user's
 * region and keep preferences. Calls go to a part that `#get` builds on first use; the parts share
 * `#host`, through which they read and change the controller's state. Trades pass through
 * `#trade`, which prepares a provider and a checked context, while reads and feeds take the active
 * provider directly. `init()` has to run before account changes are followed. Account and network
 * are compared again after waits, so that late answers do not land in the wrong account's state.
 */
import { BaseController, Mutex } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type { CandlePeriod, WebSocketConnectionState } from '../constants/connection';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { PERPS_EVENT_PROPERTY } from '../constants/eventNames';
import { HYPERLIQUID_EXPLORERS } from '../constants/hyperLiquidConfig';
import { PerpsSigningCache } from '../hyperliquid/PerpsSigningCache';
import { AccountService } from '../services/AccountService';
import { DataLakeService, type PerpsPositionReport } from '../services/DataLakeService';
import { clearDiskCache } from '../services/diskCache';
import { type AnswerOf, MarketDataService, type ParamsOf, type PassedOn } from '../services/MarketDataService';
import { type PerpsControllerDependencies, TradingService } from '../services/TradingService';
import type { PerpsConfigSource, PerpsServiceContext } from '../types/context';
import type { PerpsClientConfig, PerpsPlatformDependencies, PerpsProviderClass } from '../types/platform';
import type {
  PerpsAccountReadParams,
  PerpsConnectionListener,
  PerpsFillsParams,
  PerpsLiveDataConfig,
  PerpsMarketReadParams,
  PerpsOrdersParams,
  PerpsProvider,
  PerpsReadOptions,
  Unsubscribe,
} from '../types/provider';
import type {
  PerpsAssetRoute,
  PerpsCancelOrderParams,
  PerpsCancelOrdersParams,
  PerpsClosePositionParams,
  PerpsClosePositionsParams,
  PerpsEditOrderParams,
  PerpsFlipPositionParams,
  PerpsNetwork,
  PerpsOrderParams,
  PerpsProviderId,
  PerpsUpdateMarginParams,
  PerpsUpdateTpslParams,
  PerpsWithdrawParams,
  PerpsWithdrawResult,
} from '../types/records';
import { perpsError } from '../utils/errors';
import { DataPreload } from './DataPreload';
import { clearPendingDeposits, Deposits, type PerpsDepositParams, type PerpsStartedDeposit } from './Deposits';
import {
  getSelectedAddress,
  isSelected,
  PERPS_ACTIONS,
  type PerpsControllerMessenger,
  type PerpsHost,
  reportError,
} from './host';
import { LedgerWatch } from './LedgerWatch';
import { PerpsCaches } from './PerpsCaches';
import { PerpsPreferences } from './PerpsPreferences';
import { ProviderRegistry } from './ProviderRegistry';
import { RegionGate } from './RegionGate';
import {
  getDefaultPerpsControllerState,
  getPerpsNetwork,
  isInFlight,
  type PerpsControllerState,
  perpsControllerMetadata,
  restorePerpsControllerState,
} from './state';
import { clearPendingWithdrawals, Withdrawals } from './Withdrawals';

export type PerpsControllerOptions = {
  messenger: PerpsControllerMessenger;
  /**
   * Saved state may lack fields; `restorePerpsControllerState` turns it into a full state before
   * the base class receives it.
   */
  state?: Partial<PerpsControllerState>;
  infrastructure: PerpsPlatformDependencies;
  clientConfig: PerpsClientConfig;
  /** Resolves when the state is on disk. */
  flush?(): Promise<void>;
};

/** Where the user came from, in the terms of marketing campaigns. */
export type PerpsAttribution = Partial<
  Record<'utmSource' | 'utmMedium' | 'utmCampaign' | 'utmContent' | 'utmTerm', string>
>;

/** The parameters of a feed, by the name of its subscription method, and the data for its error reports. */
type FeedParams<Name extends keyof PerpsProvider> = PerpsProvider[Name] extends (params: infer Params) => Unsubscribe
  ? Params
  : never;

/** The provider for a trade, and a context that fails once the account, network or provider is switched. */
type PreparedTrade = {
  provider: PerpsProvider;
  context: PerpsServiceContext;
  reportOrderToDataLake(report: PerpsPositionReport): Promise<void>;
};

/** Parts created on first use: the app's start needs none of them. */
type Parts = {
  /**
   * A part sees the others through callbacks that its builder passes in, so a new part needs an
   * entry here and one in `#getBuilders`.
   */
  region: RegionGate;
  registry: ProviderRegistry;
  caches: PerpsCaches;
  preload: DataPreload;
  preferences: PerpsPreferences;
  deposits: Deposits;
  withdrawals: Withdrawals;
  ledger: LedgerWatch;
  trading: TradingService;
  marketData: MarketDataService;
  account: AccountService;
  dataLake: DataLakeService;
};

/** Trades perpetual futures. Screens call only this controller, whichever exchange is active. */
export class PerpsController extends BaseController<'PerpsController', PerpsControllerState, PerpsControllerMessenger> {
  /**
   * Shared by all parts. It is set in the constructor body, after the field initializers have run,
   * so an initializer may mention it only inside a function that is called later.
   */
  readonly #host: PerpsHost;
  /**
   * Holds the parts built so far. Reading `#parts.x?.` means "only if it exists already", while
   * `#get('x')` creates it. Use the first form where a missing part has nothing to stop, drop or
   * report.
   */
  readonly #parts: Partial<Parts> = {};
  readonly #builders: { [Name in keyof Parts]: () => Parts[Name] };
  /**
   * Lets one withdrawal run at a time; the next one waits for its turn.
   */
  readonly #withdrawalTurns = new Mutex();
  /**
   * Trades that have started and not yet settled, including those still being prepared.
   * `tradesSettled` waits for this set to become empty.
   */
  readonly #trades = new Set<Promise<unknown>>();
  /**
   * Turns true in the first `init()`. Until then account changes are ignored, because
   * `#selectedAddress` has no value to compare with.
   */
  #hasRegisteredActions = false;
  /** The address that the balance and orders in the state belong to. */
  #selectedAddress: string | undefined;
  /**
   * Remembers that monitoring was started, so that a later initialization does not start it again.
   */
  #isMonitoring = false;
  /**
   * Kept here because the dependencies may arrive before the trading service exists. Its builder
   * hands them over then.
   */
  #dependencies: PerpsControllerDependencies | undefined;
  #attribution: PerpsAttribution = {};

  constructor({ messenger, state, infrastructure, clientConfig, flush = async () => {} }: PerpsControllerOptions) {
    super({
      name: 'PerpsController',
      metadata: perpsControllerMetadata,
      messenger,
      state: restorePerpsControllerState(state),
    });
    // Inside the getter below, `this` would be the host object, so the controller's state is
    // reached through this closure.
    const getState = () => this.state;
    this.#host = {
      messenger,
      infrastructure,
      clientConfig,
      flush,
      // Drops whatever `change` returns. A value returned to `this.update` can stand for a whole
      // new state, as in `resetState`, so a short arrow function such as `(state) => (state.x =
      // 1)` must not leak its result.
      update: (change) =>
        this.update((draft) => {
          change(draft as PerpsControllerState);
          return undefined;
        }),
      // A getter, so that parts see the current state at each read. A plain property would keep
      // the state from the time of construction.
      get state() {
        return getState();
      },
    };
    // The builders capture `#host`, and the listeners use both, so this order has to stay.
    this.#builders = this.#getBuilders();
    this.#listen();
  }

  #getBuilders(): { [Name in keyof Parts]: () => Parts[Name] } {
    const host = this.#host;
    const { infrastructure, clientConfig, messenger } = host;
    // The bridges belong to this one exchange, whichever provider is active.
    const getProvider = () => this.#get('registry').getLedgerProvider();
    // Gives the region gate and the preload the same guarded contexts that the controller's own
    // calls use.
    const createContext = (method: string, extras?: Partial<PerpsServiceContext>) =>
      this.#createServiceContext(method, extras);
    return {
      region: () => new RegionGate(host, createContext),
      registry: () =>
        new ProviderRegistry(host, {
          // The callbacks fetch other parts when they are called, not while the registry is being
          // built. That lets parts refer to each other in a circle, as registry and ledger do,
          // without endless recursion in `#get`.
          readHip3Config: () => this.#get('region').getHip3Config(),
          onInitialized: () => this.#onInitialized(),
          onDisconnected: () => {
            // Without a connection, background reads and the ledger watch have nothing to work
            // with. Parts that were never built are left unbuilt.
            this.#parts.preload?.halt();
            this.#parts.ledger?.stop();
          },
          onToggled: () => {
            // An order that waits for its deposit was meant for the network just left, so it must
            // not be placed on the new one.
            this.#parts.deposits?.dropOrders();
            // Deposits or withdrawals may still be pending on this network.
            this.#get('ledger').start();
            // Refreshes the data for the new network, but does not start a preload that was not
            // running.
            if (this.#parts.preload?.isRunning) this.#parts.preload.run();
          },
        }),
      caches: () =>
        new PerpsCaches(host, {
          getHip3Config: () => this.#get('region').getHip3Config(),
          // Before the registry exists there are no providers, so the caches get an empty list
          // instead of causing a registry to be built.
          getProviderIds: () => this.#parts.registry?.providers.keys() ?? [],
          isMYXProviderEnabled: () => this.#get('registry').isMYXProviderEnabled(),
        }),
      preload: () =>
        new DataPreload(host, {
          caches: this.#get('caches'),
          marketData: this.#get('marketData'),
          createContext,
          getSources: () => this.#get('registry').getSources(),
          cleanupStandaloneProvider: () => this.#get('registry').cleanupStandaloneProvider(),
        }),
      preferences: () => new PerpsPreferences(host),
      deposits: () =>
        new Deposits(host, {
          getProvider,
          isReinitializing: () => this.isCurrentlyReinitializing(),
          // Goes through the public method, so an order placed after a deposit is prepared,
          // checked and counted in `#trades` like one placed from a screen.
          placeOrder: (order) => this.placeOrder(order),
          onSent: () => this.#get('ledger').start(),
        }),
      withdrawals: () => new Withdrawals(host, () => this.#get('ledger').start()),
      ledger: () =>
        new LedgerWatch(host, {
          getProvider,
          // Both parts get the same history. They are built here if necessary, because the
          // restored state may hold requests from an earlier run that no call has touched yet.
          onHistory: (address, history) => {
            this.#get('deposits').readHistory(address, history);
            this.#get('withdrawals').readHistory(address, history);
          },
        }),
      trading: () => {
        const trading = new TradingService(infrastructure);
        // Covers the case where `setControllerDependencies` was called before the first trade. In
        // the opposite order, that method passes the dependencies on itself.
        if (this.#dependencies) trading.setControllerDependencies(this.#dependencies);
        return trading;
      },
      marketData: () => new MarketDataService(infrastructure),
      account: () => new AccountService(infrastructure),
      dataLake: () =>
        new DataLakeService({
          infrastructure,
          url: clientConfig.dataLakeUrl,
          // The token is requested when the service asks for it, so this closure holds no token
          // that could expire.
          getBearerToken: () => messenger.call('AuthenticationController:getBearerToken'),
        }),
    };
  }

  /**
   * Returns the known part or builds and stores it. The part is stored only after its builder
   * returns, so a builder that asked for its own part directly would recurse without end. If a
   * builder throws, nothing is stored and the next call tries again.
   */
  #get<Name extends keyof Parts>(name: Name): Parts[Name] {
    const known: Parts[Name] | undefined = this.#parts[name];
    if (known) return known;
    const built = this.#builders[name]();
    this.#parts[name] = built;
    return built;
  }

  #listen(): void {
    const { messenger } = this;
    messenger.subscribe('RemoteFeatureFlagController:stateChange', (flags) => {
      // A region gate that does not exist yet reads the flags when it is created.
      this.#parts.region?.refreshEligibilityOnFeatureFlagChange(flags);
    });
    const onAccountChange = () => {
      // One switch by the user can raise both of the events below. The first one updates
      // `#selectedAddress`; the second then finds that address selected and stops here.
      if (!this.#hasRegisteredActions || isSelected(this.#host, this.#selectedAddress)) return;
      this.#selectedAddress = getSelectedAddress(this.#host);
      // An order waiting for money belongs to the account that was left, so it is dropped before
      // anything else is done for the new one.
      this.#parts.deposits?.dropOrders();
      // The balance belonged to the previous account.
      if (this.state.accountState) {
        this.#host.update((state) => {
          state.accountState = null;
        });
      }
    };
    messenger.subscribe('AccountsController:selectedAccountChange', onAccountChange);
    messenger.subscribe('AccountTreeController:selectedAccountGroupChange', onAccountChange);
    messenger.subscribe('TransactionController:transactionStatusUpdated', ({ transactionMeta }) => {
      // Status changes of unrelated transactions arrive here too. With no deposit in flight, this
      // leaves before the transaction list is fetched or the deposits part is built.
      if (!this.state.depositRequests.some(isInFlight)) return;
      const { transactions } = messenger.call('TransactionController:getState');
      this.#get('deposits').followTransaction(transactionMeta, transactions);
    });
  }

  // Initialization, providers and connection.

  /** Resolves when initialization has ended; `initializationState` holds its result. */
  init(): Promise<void> {
    // Repeated calls skip the registration but still reach the registry. The address is noted at
    // the same moment as the flag is set, so `onAccountChange` has a valid value to compare from
    // its first run.
    if (!this.#hasRegisteredActions) {
      this.messenger.registerMethodActionHandlers(this, PERPS_ACTIONS);
      this.#hasRegisteredActions = true;
      this.#selectedAddress = getSelectedAddress(this.#host);
    }
    return this.#get('registry').init();
  }

  /**
   * Called by the registry after an initialization, which may happen more than once. Monitoring is
   * therefore guarded by a flag, and deposits are resumed only if one is in flight.
   */
  #onInitialized(): void {
    if (!this.#isMonitoring) this.startEligibilityMonitoring();
    if (this.state.depositRequests.some(isInFlight)) {
      // The transactions may have moved on while nothing was listening, for instance before a
      // restart, so the deposits part gets the current list instead of waiting for the next event.
      const { transactions } = this.messenger.call('TransactionController:getState');
      this.#get('deposits').resume(transactions);
    }
    this.#get('ledger').start();
    this.#get('preload').start();
  }

  getActiveProvider(): PerpsProvider {
    return this.#get('registry').getActiveProvider();
  }

  getActiveProviderOrNull(): PerpsProvider | null {
    // Asks the registry only if there is one, so a look at the provider never builds it.
    // `getActiveProvider`, in contrast, does.
    return this.#parts.registry?.getActiveProviderOrNull() ?? null;
  }

  /** The registered exchanges. With several, "aggregated" reads from all of them. */
  getAvailableProviders(): PerpsProviderId[] {
    const ids = [...(this.#parts.registry?.providers.keys() ?? [])];
    // No provider gives `[]` and one gives a list of itself. Two providers, say `a` and `b`, give
    // `['aggregated', 'a', 'b']`.
    return ids.length > 1 ? ['aggregated', ...ids] : ids;
  }

  isCurrentlyReinitializing(): boolean {
    return this.#parts.registry?.isReinitializing ?? false;
  }

  /** False once the flags offer other HIP-3 markets than the providers were built with. */
  hasCurrentHip3Config(): boolean {
    // Without a registry no provider has been built with any markets, and the answer is false.
    return this.#parts.registry?.hasCurrentHip3Config ?? false;
  }

  registerMYXProvider(MYXProvider: PerpsProviderClass): void {
    this.#get('registry').registerMYXProvider(MYXProvider);
  }

  handleMYXImportError(error: unknown): void {
    this.#get('registry').handleMYXImportError(error);
  }

  toggleTestnet() {
    return this.#get('registry').toggleTestnet();
  }

  switchProvider(providerId: PerpsProviderId) {
    return this.#get('registry').switchProvider(providerId);
  }

  getCurrentNetwork(): PerpsNetwork {
    return getPerpsNetwork(this.state);
  }

  getBlockExplorerUrl(address?: string): string {
    const base = HYPERLIQUID_EXPLORERS[this.getCurrentNetwork()];
    // The address becomes one path segment, so it is encoded. Without an address the explorer's
    // base URL is returned.
    return address ? `${base}/address/${encodeURIComponent(address)}` : base;
  }

  disconnect(): Promise<void> {
    return this.#get('registry').disconnect();
  }

  reconnect(): Promise<void> {
    return this.#get('registry').reconnect();
  }

  getWebSocketConnectionState(): WebSocketConnectionState {
    return this.#get('registry').getWebSocketConnectionState();
  }

  subscribeToConnectionState(listener: PerpsConnectionListener): Unsubscribe {
    return this.#get('registry').subscribeToConnectionState(listener);
  }

  /** A service writes the state only while the account and network of the call are still selected. */
  #createServiceContext(method: string, extras: Partial<PerpsServiceContext> = {}): PerpsServiceContext {
    // These values are fixed when the context is created, and `isCurrent` compares them with the
    // present ones. The comparison is by value: after a switch from account A to B and back to A,
    // a context made for A counts as current again.
    const { activeProvider, isTestnet } = this.state;
    const address = getSelectedAddress(this.#host);
    const isCurrent = () =>
      this.state.isTestnet === isTestnet &&
      this.state.activeProvider === activeProvider &&
      getSelectedAddress(this.#host) === address;
    return {
      tracingContext: { provider: activeProvider, isTestnet },
      errorContext: { controller: 'PerpsController', method },
      stateManager: {
        update: (change) =>
          this.#host.update((state) => {
            // Keeps the balance from before the change. If a read for account A ends after B was
            // selected, `change` may write A's balance, and the last line puts back what was
            // there. Other fields that `change` wrote stay as written.
            const { accountState } = state;
            change(state);
            if (!isCurrent()) state.accountState = accountState;
          }),
        getState: () => this.state,
      },
      ...extras,
    };
  }

  /**
   * Pauses the channels, runs the operation and resumes them, whether it succeeds or throws.
   * Trouble with a channel is reported but does not stop the operation or replace its result.
   */
  async #withStreamPause<Result>(operation: () => Promise<Result>, channels: string[]): Promise<Result> {
    const { streamManager } = this.#host.infrastructure;
    const paused: string[] = [];
    const attempt = (step: 'pause' | 'resume', channel: string, run: () => void): boolean => {
      try {
        run();
        return true;
      } catch (error) {
        // Lists the channels paused so far, to show how far the loop had come when a step failed.
        const data = { operation: step, channel, pausedChannels: paused.join(',') };
        reportError(this.#host, error, 'withStreamPause', data);
        return false;
      }
    };
    for (const channel of channels) {
      // Remembers only channels whose pause worked. If the first of two channels throws here, the
      // operation still runs and just the second one is resumed afterwards.
      if (attempt('pause', channel, () => streamManager.pauseChannel(channel))) paused.push(channel);
    }
    try {
      return await operation();
    } finally {
      // Each channel has its own attempt, so one that fails to resume does not leave the following
      // ones paused.
      for (const channel of paused) attempt('resume', channel, () => streamManager.resumeChannel(channel));
    }
  }

  // Trading.

  /** Resolves when no trade is running. A connection that is renewed earlier interrupts it. */
  async tradesSettled(): Promise<void> {
    // Checks again after each round, since a trade may start while the others are awaited.
    // `allSettled` does not reject, so a failed trade ends the wait like a successful one.
    while (this.#trades.size > 0) await Promise.allSettled(this.#trades);
  }

  /**
   * Prepares the trade, runs `act` and passes the result or error on unchanged. A failed
   * preparation means that `act` is not called.
   */
  #trade<Result>(
    method: string,
    act: (trade: PreparedTrade) => Promise<Result>,
    extras?: Partial<PerpsServiceContext>,
  ): Promise<Result> {
    const trade = this.#prepareTrade(method, extras)
      .then(act)
      .finally(() => this.#trades.delete(trade));
    this.#trades.add(trade);
    return trade;
  }

  async #prepareTrade(method: string, extras: Partial<PerpsServiceContext> = {}): Promise<PreparedTrade> {
    // Account and network are read before the wait below. If the user switches either one during
    // it, the first `checkTrader()` refuses the trade.
    const address = getSelectedAddress(this.#host);
    const { isTestnet } = this.state;
    // A trade requested while the app is starting waits for the start instead of failing at once.
    // During a reinitialization this wait is skipped.
    if (!this.isCurrentlyReinitializing()) await this.#parts.registry?.starting;
    const provider = this.getActiveProvider();
    // Read after the wait, unlike the network, because the trade is tied to the provider that is
    // active once the start has ended.
    const { activeProvider } = this.state;
    // Runs once below and is also handed to the service in the context, so that it can be repeated
    // after later waits. Account, exchange and network are compared before the provider object: a
    // network switch that also replaces the provider is reported as ACCOUNT_CHANGED, while a
    // provider rebuilt under the same settings gives CLIENT_REINITIALIZING.
    const checkTrader = () => {
      const isSameTrader = address === undefined || isSelected(this.#host, address);
      const isSameExchange = this.state.activeProvider === activeProvider && this.state.isTestnet === isTestnet;
      if (!isSameTrader || !isSameExchange) throw perpsError(PERPS_ERROR_CODES.ACCOUNT_CHANGED);
      if (this.getActiveProviderOrNull() !== provider) throw perpsError(PERPS_ERROR_CODES.CLIENT_REINITIALIZING);
    };
    checkTrader();
    const attribution = this.mergeAttributionContext();
    return {
      provider,
      context: this.#createServiceContext(method, { checkTrader, attribution, ...extras }),
      // The network may have been switched since the order was placed.
      reportOrderToDataLake: (report) => this.reportOrderToDataLake(report, { isTestnet }),
    };
  }

  /** Discards cache reads that began before the trade and show old positions. */
  #noteTrade(): void {
    this.#parts.preload?.noteTrade();
  }

  placeOrder(params: PerpsOrderParams) {
    const saveTradeConfiguration = (symbol: string, leverage: number) => this.saveTradeConfiguration(symbol, leverage);
    const place = (trade: PreparedTrade) => {
      // Runs after the preparation, just before the service is called. A trade refused by
      // `checkTrader` thus leaves running cache reads alone.
      this.#noteTrade();
      return this.#get('trading').placeOrder({ ...trade, params });
    };
    return this.#trade('placeOrder', place, { saveTradeConfiguration });
  }

  editOrder(params: PerpsEditOrderParams) {
    return this.#trade('editOrder', (trade) => {
      this.#noteTrade();
      return this.#get('trading').editOrder({ ...trade, params });
    });
  }

  cancelOrder(params: PerpsCancelOrderParams) {
    return this.#trade('cancelOrder', (trade) => this.#get('trading').cancelOrder({ ...trade, params }));
  }

  /** Cancels several orders, or all. */
  cancelOrders(params: PerpsCancelOrdersParams) {
    // The service receives a function of its own, since it cannot call the private method, and
    // decides itself which channels to pause for which step.
    const withStreamPause = <Result>(operation: () => Promise<Result>, channels: string[]) =>
      this.#withStreamPause(operation, channels);
    const cancel = (trade: PreparedTrade) => this.#get('trading').cancelOrders({ ...trade, params, withStreamPause });
    // Gives the service a way to look up open orders through the controller at the time it needs
    // them.
    return this.#trade('cancelOrders', cancel, { getOpenOrders: (which) => this.getOpenOrders(which) });
  }

  closePosition(params: PerpsClosePositionParams) {
    const close = (trade: PreparedTrade) => {
      this.#noteTrade();
      return this.#get('trading').closePosition({ ...trade, params });
    };
    // Positions are read when the service asks for them, after the preparation, not when the user
    // pressed the button.
    return this.#trade('closePosition', close, { getPositions: () => this.getPositions() });
  }

  closePositions(params: PerpsClosePositionsParams) {
    const close = (trade: PreparedTrade) => {
      this.#noteTrade();
      return this.#get('trading').closePositions({ ...trade, params });
    };
    return this.#trade('closePositions', close, { getPositions: () => this.getPositions() });
  }

  updatePositionTPSL(params: PerpsUpdateTpslParams) {
    return this.#trade('updatePositionTPSL', (trade) => {
      this.#noteTrade();
      return this.#get('trading').updatePositionTPSL({ ...trade, params });
    });
  }

  updateMargin(params: PerpsUpdateMarginParams) {
    return this.#trade('updateMargin', (trade) => {
      this.#noteTrade();
      // The trading service takes these parameters as fields of the request itself, not under
      // `params` as for orders.
      return this.#get('trading').updateMargin({ ...trade, ...params });
    });
  }

  flipPosition(params: PerpsFlipPositionParams) {
    return this.#trade('flipPosition', (trade) => {
      this.#noteTrade();
      return this.#get('trading').flipPosition({ ...trade, ...params });
    });
  }

  /** Supplies the fee discounts of the rewards programme. Until then orders pay the full fee. */
  setControllerDependencies(dependencies: PerpsControllerDependencies): void {
    this.#dependencies = dependencies;
    this.#parts.trading?.setControllerDependencies(dependencies);
  }

  setAttributionContext(attribution: PerpsAttribution): void {
    // Copied, so that later changes to the caller's object do not alter the events. Each call
    // replaces the earlier context completely; the two are not merged.
    this.#attribution = { ...attribution };
  }

  /** Adds to an event's properties where the user came from. */
  mergeAttributionContext(properties: Record<string, unknown> = {}): Record<string, unknown> {
    const { utmSource, utmMedium, utmCampaign, utmContent, utmTerm } = this.#attribution;
    const attribution = {
      [PERPS_EVENT_PROPERTY.UTM_SOURCE]: utmSource,
      [PERPS_EVENT_PROPERTY.UTM_MEDIUM]: utmMedium,
      [PERPS_EVENT_PROPERTY.UTM_CAMPAIGN]: utmCampaign,
      [PERPS_EVENT_PROPERTY.UTM_CONTENT]: utmContent,
      [PERPS_EVENT_PROPERTY.UTM_TERM]: utmTerm,
    };
    // Tags without a value are left out, so with only `utmSource` set, one property is added. The
    // given `properties` come last and win over a tag of the same name.
    return { ...Object.fromEntries(Object.entries(attribution).filter(([, value]) => value)), ...properties };
  }

  reportOrderToDataLake(
    report: PerpsPositionReport,
    { isTestnet }: { isTestnet: boolean } = this.state,
  ): Promise<void> {
    // The context belongs to the report, not to the trade. The network to report is a separate
    // argument: the default is the one selected now, while a trade passes the one it ran on.
    const context = this.#createServiceContext('reportOrderToDataLake');
    return this.#get('dataLake').reportOrder({ ...report, isTestnet, context });
  }

  // Deposits and withdrawals.

  withdraw(params: PerpsWithdrawParams): Promise<PerpsWithdrawResult> {
    // The turn is taken inside `#trade`, so a withdrawal that still waits for its turn already
    // counts as a running trade and `tradesSettled` waits for it too. Its provider and context
    // date from before that wait.
    return this.#trade('withdraw', (trade) =>
      // While a withdrawal has no answer, another one of the same amount would be refused.
      this.#withdrawalTurns.run(() =>
        this.#get('account').withdraw({
          ...trade,
          params,
          book: this.#get('withdrawals'),
          refreshAccountState: () => this.getAccountState({ source: 'post_withdrawal' }),
        }),
      ),
    );
  }

  /** Creates a deposit transaction. It waits for the user's approval, who may change the amount. */
  depositWithConfirmation(params: PerpsDepositParams = {}): Promise<PerpsStartedDeposit> {
    // Without a second argument, no order follows the deposit.
    return this.#get('deposits').start(params);
  }

  /** Creates a deposit for an order, which is placed once when the money has arrived. */
  depositWithOrder({
    order,
    ...params
  }: PerpsDepositParams & { order: PerpsOrderParams }): Promise<PerpsStartedDeposit> {
    // `order` has been taken out of `params`, so the deposit part gets the transaction's
    // parameters and the order separately.
    return this.#get('deposits').start(params, order);
  }

  /**
   * This method and others below are arrow functions in fields: they keep `this` when handed on
   * alone, and take their signature from the part, so a change there shows up here at compile
   * time. The part is looked up at each call, since the builders do not exist yet when the fields
   * are set.
   */
  updateWithdrawalStatus: Withdrawals['updateWithdrawalStatus'] = (...args) =>
    this.#get('withdrawals').updateWithdrawalStatus(...args);
  completeWithdrawalFromHistory: Withdrawals['completeWithdrawalFromHistory'] = (...args) =>
    this.#get('withdrawals').completeWithdrawalFromHistory(...args);
  updateWithdrawalProgress: Withdrawals['updateWithdrawalProgress'] = (...args) =>
    this.#get('withdrawals').updateWithdrawalProgress(...args);

  /** Removes pending requests from the state. The money itself is not affected. */
  clearPendingTransactionRequests(): void {
    const timestamp = new Date().toISOString();
    this.#host.infrastructure.debugLogger.log('PerpsController: Clearing pending transaction requests', { timestamp });
    // An order must not be placed for a deposit whose request has been removed, so the waiting
    // orders go as well.
    this.#parts.deposits?.dropOrders();
    // Both lists change in one update, so listeners do not see a state with only one of them
    // cleared.
    this.#host.update((state) => {
      clearPendingWithdrawals(state);
      clearPendingDeposits(state);
    });
  }

  // Reads.

  async #read(method: string, extras?: Partial<PerpsServiceContext>) {
    // Provider and context are taken in the same step, without a wait between them, so they
    // describe the same account and network.
    return { provider: this.getActiveProvider(), context: this.#createServiceContext(method, extras) };
  }

  async getPositions(params?: PerpsAccountReadParams) {
    // A read of any given address bypasses the active provider, the service and the context, so it
    // cannot write to the state.
    if (isOfAnyAccount(params)) return this.#readStandalone((provider) => provider.getPositions(params));
    return this.#get('marketData').getPositions({ ...(await this.#read('getPositions')), params });
  }

  async getOpenOrders(params?: PerpsAccountReadParams) {
    if (isOfAnyAccount(params)) return this.#readStandalone((provider) => provider.getOpenOrders(params));
    return this.#get('marketData').getOpenOrders({ ...(await this.#read('getOpenOrders')), params });
  }

  async getAccountState(params?: PerpsAccountReadParams & { source?: string }) {
    if (isOfAnyAccount(params)) return this.#readStandalone((provider) => provider.getAccountState(params));
    const { provider, context } = await this.#read('getAccountState');
    // An account ID may have prefixes, and its last part is the address: `x:1:0xabc` gives
    // `0xabc`. With no ID the read is about the selected account.
    const isOwn = !params?.accountId || isSelected(this.#host, params.accountId.split(':').at(-1));
    // Without a state manager the service cannot store another account's balance as the user's
    // own. The caller still gets the answer.
    if (!isOwn) delete context.stateManager;
    return this.#get('marketData').getAccountState({ provider, context, params });
  }

  async getOrderFills(params?: PerpsFillsParams, { forceRefresh }: PerpsReadOptions = {}) {
    return this.#get('marketData').getOrderFills({ ...(await this.#read('getOrderFills')), params, forceRefresh });
  }

  async getOrders(params?: PerpsOrdersParams, { forceRefresh }: PerpsReadOptions = {}) {
    return this.#get('marketData').getOrders({ ...(await this.#read('getOrders')), params, forceRefresh });
  }

  async getFunding(params?: PerpsOrdersParams, { forceRefresh }: PerpsReadOptions = {}) {
    return this.#get('marketData').getFunding({ ...(await this.#read('getFunding')), params, forceRefresh });
  }

  async getHistoricalPortfolio(params?: { accountId?: string }) {
    return this.#get('marketData').getHistoricalPortfolio({ ...(await this.#read('getHistoricalPortfolio')), params });
  }

  async getMarkets(params?: PerpsMarketReadParams) {
    // Built anew for each call, because the flags can change which markets are offered.
    const isMarketAllowed = this.#get('caches').buildMarketAllowedFilter();
    const context = this.#createServiceContext('getMarkets');
    const read = (provider: PerpsProvider) =>
      this.#get('marketData').getMarkets({ provider, params, context, isMarketAllowed });
    // Both paths use the same filter and context; only the provider differs.
    return params?.standalone ? this.#readStandalone(read) : read(this.getActiveProvider());
  }

  async getMarketDataWithPrices(params?: PerpsMarketReadParams) {
    const globalSnapshot = this.#get('caches').buildGlobalSnapshotContext();
    const isMarketAllowed = this.#get('caches').buildMarketAllowedFilter();
    const context = this.#createServiceContext('getMarketDataWithPrices', {
      ...(globalSnapshot && { globalSnapshot }),
    });
    const read = (provider: PerpsProvider) =>
      this.#get('marketData').getMarketDataWithPrices({ provider, params, context, isMarketAllowed });
    return params?.standalone ? this.#readStandalone(read) : read(this.getActiveProvider());
  }

  #readStandalone<Answer>(read: (provider: PerpsProvider) => Promise<Answer>): Promise<Answer> {
    return this.#get('registry').readStandalone(read);
  }

  async getAvailableDexs(params?: unknown) {
    return this.#get('marketData').getAvailableDexs({ ...(await this.#read('getAvailableDexs')), params });
  }

  async fetchHistoricalCandles(request: {
    symbol: string;
    interval: CandlePeriod;
    limit?: number;
    endTime?: number;
    signal?: AbortSignal;
  }) {
    const read = await this.#read('fetchHistoricalCandles');
    // The default comes after `...request`, so it also replaces an explicit `limit: undefined`. A
    // limit of 0 is passed on as 0.
    return this.#get('marketData').fetchHistoricalCandles({ ...read, ...request, limit: request.limit ?? 100 });
  }

  async getMaxLeverage(asset: string) {
    return this.#get('marketData').getMaxLeverage({ provider: this.getActiveProvider(), asset });
  }

  /**
   * These initializers run before the constructor body. That works because `#passOn` only returns
   * a function and touches the parts when that function is called.
   */
  readonly calculateLiquidationPrice = this.#passOn('calculateLiquidationPrice');
  readonly calculateMaintenanceMargin = this.#passOn('calculateMaintenanceMargin');
  readonly calculateFees = this.#passOn('calculateFees');
  readonly validateOrder = this.#passOn('validateOrder');
  readonly validateClosePosition = this.#passOn('validateClosePosition');

  /** A method that asks the active provider through the market data service. */
  #passOn<Name extends PassedOn>(name: Name) {
    type Ask = (request: { provider: PerpsProvider; params: ParamsOf<Name> }) => Promise<AnswerOf<Name>>;
    // The cast links the parameters and answer to the same `Name`; TypeScript cannot call a method
    // picked by a generic name otherwise. As the function is async, an error while finding the
    // provider reaches the caller as a rejected promise.
    return async (params: ParamsOf<Name>): Promise<AnswerOf<Name>> =>
      (this.#get('marketData')[name] as Ask)({ provider: this.getActiveProvider(), params });
  }

  async validateWithdrawal(params: PerpsWithdrawParams) {
    return this.#get('account').validateWithdrawal({ provider: this.getActiveProvider(), params });
  }

  getWithdrawalRoutes(): PerpsAssetRoute[] {
    try {
      return this.#get('marketData').getWithdrawalRoutes({ provider: this.getActiveProvider() });
    } catch (error) {
      reportError(this.#host, error, 'getWithdrawalRoutes');
      // A failure is reported and looks to the caller like an exchange without routes, so this
      // method does not throw.
      return [];
    }
  }

  // Caches and live data.

  getCachedMarketDataForActiveProvider: PerpsCaches['getCachedMarketDataForActiveProvider'] = (options) =>
    this.#get('caches').getCachedMarketDataForActiveProvider(options);
  /** The lists are shared: copy them before changing them. */
  getCachedUserDataForActiveProvider: PerpsCaches['getCachedUserDataForActiveProvider'] = (options) =>
    this.#get('caches').getCachedUserDataForActiveProvider(options);
  /**
   * Builds the preload if necessary but does not start it; `#onInitialized` does that.
   */
  getUserDataSnapshot: DataPreload['getUserDataSnapshot'] = () => this.#get('preload').getUserDataSnapshot();

  stopMarketDataPreload(): void {
    this.#get('preload').stop();
  }

  /**
   * Callers get an unsubscribe function in each case. With no provider nothing is reported, and
   * the feed does not begin by itself later: the caller has to subscribe again once there is a
   * provider.
   */
  #subscribe(method: string, data: Record<string, unknown>, subscribe: (provider: PerpsProvider) => Unsubscribe) {
    const provider = this.getActiveProviderOrNull();
    if (!provider) return () => {};
    try {
      return subscribe(provider);
    } catch (error) {
      reportError(this.#host, error, method, data);
      return () => {};
    }
  }

  subscribeToPrices(params: FeedParams<'subscribeToPrices'>): Unsubscribe {
    const data = { symbols: params.symbols.join(',') };
    return this.#subscribe('subscribeToPrices', data, (provider) => provider.subscribeToPrices(params));
  }

  subscribeToPositions(params: FeedParams<'subscribeToPositions'>): Unsubscribe {
    const data = { accountId: params.accountId };
    return this.#subscribe('subscribeToPositions', data, (provider) => provider.subscribeToPositions(params));
  }

  subscribeToOrderFills(params: FeedParams<'subscribeToOrderFills'>): Unsubscribe {
    const data = { accountId: params.accountId };
    return this.#subscribe('subscribeToOrderFills', data, (provider) => provider.subscribeToOrderFills(params));
  }

  subscribeToOrders(params: FeedParams<'subscribeToOrders'>): Unsubscribe {
    const data = { accountId: params.accountId };
    return this.#subscribe('subscribeToOrders', data, (provider) => provider.subscribeToOrders(params));
  }

  subscribeToAccount(params: FeedParams<'subscribeToAccount'>): Unsubscribe {
    // The address is fixed when the feed starts, so an account switch does not make this feed's
    // updates count for the new account.
    const address = params.accountId?.split(':').at(-1) ?? getSelectedAddress(this.#host);
    const { isTestnet } = this.state;
    const callback: typeof params.callback = (accountState) => {
      // Stores the balance only if it exists and its account and network are still selected. In a
      // late update for account A after a switch to B, the state stays untouched.
      if (accountState && isSelected(this.#host, address) && this.state.isTestnet === isTestnet) {
        this.#host.update((state) => {
          state.accountState = accountState;
          state.lastUpdateTimestamp = Date.now();
          state.lastError = null;
        });
      }
      // The subscriber gets each update, also one that was not stored. The state is written first,
      // so a callback that reads it finds the new balance.
      params.callback(accountState);
    };
    const data = { accountId: params.accountId };
    return this.#subscribe('subscribeToAccount', data, (provider) =>
      provider.subscribeToAccount({ ...params, callback }),
    );
  }

  subscribeToOrderBook(params: FeedParams<'subscribeToOrderBook'>): Unsubscribe {
    const data = { symbol: params.symbol, levels: params.levels };
    return this.#subscribe('subscribeToOrderBook', data, (provider) => provider.subscribeToOrderBook(params));
  }

  subscribeToCandles(params: FeedParams<'subscribeToCandles'>): Unsubscribe {
    const data = { symbol: params.symbol, interval: params.interval, duration: params.duration };
    return this.#subscribe('subscribeToCandles', data, (provider) => provider.subscribeToCandles(params));
  }

  subscribeToOICaps(params: FeedParams<'subscribeToOICaps'>): Unsubscribe {
    const data = { accountId: params.accountId };
    return this.#subscribe('subscribeToOICaps', data, (provider) => provider.subscribeToOICaps(params));
  }

  setLiveDataConfig(config: PerpsLiveDataConfig): void {
    try {
      // Settings for live data are not worth an interruption of the caller, so a failure, such as
      // having no provider, is only reported.
      this.getActiveProvider().setLiveDataConfig(config);
    } catch (error) {
      reportError(this.#host, error, 'setLiveDataConfig');
    }
  }

  // The user's region and preferences.

  /** Until monitoring starts, `isEligible` has not been checked. */
  get isMonitoringEligibility(): boolean {
    return this.#isMonitoring;
  }

  /** While this is false, a false `isEligible` may only mean that the region is not known yet. */
  get isRegionRefused(): boolean {
    return this.#parts.region?.isRefused ?? false;
  }

  startEligibilityMonitoring(): void {
    // Set first, so that `#onInitialized` does not start monitoring again when the app has already
    // done so.
    this.#isMonitoring = true;
    this.#get('region').startEligibilityMonitoring();
  }

  refreshEligibility(): Promise<void> {
    return this.#get('region').refreshEligibility();
  }

  /**
   * Builds the region gate if it does not exist. The listener for the flags in `#listen` does not.
   */
  refreshEligibilityOnFeatureFlagChange: RegionGate['refreshEligibilityOnFeatureFlagChange'] = (flags) =>
    this.#get('region').refreshEligibilityOnFeatureFlagChange(flags);

  setBlockedRegionList(list: string[], source: PerpsConfigSource): void {
    this.#get('region').setBlockedRegionList(list, source);
  }

  /**
   * The preferences work on the state through `#host` and need neither a provider nor `init()`, so
   * these methods skip `#trade` and `#read`.
   */
  markTutorialCompleted = (): void => this.#get('preferences').markTutorialCompleted();
  markFirstOrderCompleted = (): void => this.#get('preferences').markFirstOrderCompleted();
  resetFirstTimeUserState = (): void => this.#get('preferences').resetFirstTimeUserState();
  getTradeConfiguration: PerpsPreferences['getTradeConfiguration'] = (symbol) =>
    this.#get('preferences').getTradeConfiguration(symbol);
  /**
   * `placeOrder` also passes this to the trading service through the context, which can thus store
   * the leverage of an order.
   */
  saveTradeConfiguration: PerpsPreferences['saveTradeConfiguration'] = (symbol, leverage) =>
    this.#get('preferences').saveTradeConfiguration(symbol, leverage);
  savePendingTradeConfiguration: PerpsPreferences['savePendingTradeConfiguration'] = (symbol, values) =>
    this.#get('preferences').savePendingTradeConfiguration(symbol, values);
  getPendingTradeConfiguration: PerpsPreferences['getPendingTradeConfiguration'] = (symbol) =>
    this.#get('preferences').getPendingTradeConfiguration(symbol);
  clearPendingTradeConfiguration: PerpsPreferences['clearPendingTradeConfiguration'] = (symbol) =>
    this.#get('preferences').clearPendingTradeConfiguration(symbol);
  getOrderBookGrouping: PerpsPreferences['getOrderBookGrouping'] = (symbol) =>
    this.#get('preferences').getOrderBookGrouping(symbol);
  saveOrderBookGrouping: PerpsPreferences['saveOrderBookGrouping'] = (symbol, grouping) =>
    this.#get('preferences').saveOrderBookGrouping(symbol, grouping);
  getMarketFilterPreferences: PerpsPreferences['getMarketFilterPreferences'] = () =>
    this.#get('preferences').getMarketFilterPreferences();
  saveMarketFilterPreferences: PerpsPreferences['saveMarketFilterPreferences'] = (optionId, direction) =>
    this.#get('preferences').saveMarketFilterPreferences(optionId, direction);
  setMaxSlippage: PerpsPreferences['setMaxSlippage'] = (bps) => this.#get('preferences').setMaxSlippage(bps);
  setSelectedPaymentToken: PerpsPreferences['setSelectedPaymentToken'] = (token) =>
    this.#get('preferences').setSelectedPaymentToken(token);
  recordMarketViewed: PerpsPreferences['recordMarketViewed'] = (symbol) =>
    this.#get('preferences').recordMarketViewed(symbol);
  getRecentlyViewedMarkets: PerpsPreferences['getRecentlyViewedMarkets'] = () =>
    this.#get('preferences').getRecentlyViewedMarkets();
  getWatchlistMarkets: PerpsPreferences['getWatchlistMarkets'] = () => this.#get('preferences').getWatchlistMarkets();
  isWatchlistMarket: PerpsPreferences['isWatchlistMarket'] = (symbol) =>
    this.#get('preferences').isWatchlistMarket(symbol);
  toggleWatchlistMarket: PerpsPreferences['toggleWatchlistMarket'] = (symbol) =>
    this.#get('preferences').toggleWatchlistMarket(symbol);
  setPerpsMode: PerpsPreferences['setPerpsMode'] = (mode) => this.#get('preferences').setPerpsMode(mode);
  setProLayoutPreferences: PerpsPreferences['setProLayoutPreferences'] = (changes) =>
    this.#get('preferences').setProLayoutPreferences(changes);

  /** Deletes the old wallet's data: its state, its disk caches and its remembered signatures. */
  async resetState(): Promise<void> {
    // The order of steps matters: first whatever could still act for the old wallet is stopped,
    // then the data is deleted.
    this.#parts.deposits?.dropOrders();
    if (this.#parts.registry) await this.disconnect();
    // A cache write that is still running could bring back old data after the deletion, so it is
    // awaited first.
    await this.#parts.caches?.settled();
    // The returned object replaces the whole state, which also removes fields that a change of
    // single values might miss.
    this.update(() => getDefaultPerpsControllerState());
    await clearDiskCache(this.#host.infrastructure.diskCache);
    // Without a registry no provider was built in this run, and this step is skipped like the
    // disconnect above.
    if (this.#parts.registry) PerpsSigningCache.clear();
  }

  override destroy(): void {
    // `destroy` is synchronous, so the disconnect is started without waiting for its end. If no
    // registry was built, calling `disconnect()` would create one just to close it.
    if (this.#parts.registry) void this.disconnect();
    super.destroy();
  }
}

/**
 * Needs both `standalone` and an address. With `standalone` alone, account reads go to the active
 * provider. The type guard tells the compiler that `userAddress` is set where the result is true.
 */
const isOfAnyAccount = (params?: PerpsAccountReadParams): params is PerpsAccountReadParams & { userAddress: Hex } =>
  Boolean(params?.standalone && params.userAddress);
