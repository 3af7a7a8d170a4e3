/*
 * Fronts the HyperLiquid exchange with one provider object: it builds the services and desks,
 * wires them to one another and routes calls to the one that does the work. Many reads and
 * subscriptions are handed on as they come, while orders and withdrawals are validated here first,
 * then given a trader from the session, then passed to a desk or the treasury. The client service
 * holds the current network, which several other parts read through functions so that a switch at
 * runtime reaches them. Switching network and disconnecting share one teardown, which ends chases
 * and feeds before the clients change.
 */
import { passOn, wait } from '@nembra/controller-host';
import { type CaipChainId, type Hex, isPositiveDecimal } from '@nembra/primitives';
import type { WebSocketConnectionState } from '../constants/connection';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import {
  DEPOSIT_CONSTANTS,
  HYPERLIQUID_BRIDGE_CONTRACTS,
  HYPERLIQUID_WITHDRAWAL_MINUTES,
  USDC_DECIMALS,
  WITHDRAWAL_CONSTANTS,
} from '../constants/hyperLiquidConfig';
import { PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsPlatformDependencies } from '../types/platform';
import type { PerpsProvider, PerpsReadiness } from '../types/provider';
import type {
  PerpsAssetRoute,
  PerpsNetwork,
  PerpsOrderParams,
  PerpsOrderResult,
  PerpsOutcome,
  PerpsPathFilter,
  PerpsValidationResult,
  PerpsWithdrawParams,
  PerpsWithdrawResult,
} from '../types/records';
import { createErrorResult, ensureError, perpsError } from '../utils/errors';
import { isStrategyOrderType } from '../utils/orderKinds';
import { summarize } from '../utils/summarize';
import {
  getSupportedPaths,
  validateAssetSupport,
  validateBalance,
  validateWithdrawalParams,
} from '../utils/validation';
import type { DiscoveredDex } from './AccountFeed';
import { AggregatedOrderBookConnection } from './AggregatedOrderBookConnection';
import { ChaseDesk } from './ChaseDesk';
import { HyperLiquidAccounts } from './HyperLiquidAccounts';
import {
  type HyperLiquidApiUrls,
  HyperLiquidClientService,
  type HyperLiquidClientServiceOptions,
} from './HyperLiquidClientService';
import { HyperLiquidFees } from './HyperLiquidFees';
import { type Hip3Options, HyperLiquidMarkets } from './HyperLiquidMarkets';
import { HyperLiquidSession } from './HyperLiquidSession';
import { HyperLiquidSubscriptionService } from './HyperLiquidSubscriptionService';
import { HyperLiquidWalletService, type PerpsWallet } from './HyperLiquidWalletService';
import { OrderDesk, validateOrder } from './OrderDesk';
import { PositionDesk, validateClosePosition } from './PositionDesk';
import { createReports, type Reports } from './reports';
import { StrategyDesk } from './StrategyDesk';
import { createStandaloneInfoClient } from './standaloneInfoClient';
import { type PerpsBuilders, TradingSetup } from './TradingSetup';
import { Treasury } from './Treasury';

/**
 * Longest time, in milliseconds, that the teardown waits for running chases to end: 3_000 is three
 * seconds.
 */
const PATIENCE_MS = 3_000;

/**
 * One bridge per network. An entry is spread into the deposit and withdrawal routes, so its field
 * names must stay those of PerpsAssetRoute.
 */
export type PerpsBridges = Record<PerpsNetwork, { chainId: CaipChainId; contractAddress: Hex }>;

/**
 * The HIP-3 settings are optional here and default to disabled with empty lists. The URLs must
 * cover both networks, because the provider can switch between them after construction.
 */
export type HyperLiquidProviderOptions = Partial<Hip3Options> & {
  infrastructure: Pick<PerpsPlatformDependencies, 'logger' | 'debugLogger' | 'streamManager' | 'marketDataFormatters'>;
  wallet: PerpsWallet;
  isTestnet?: boolean;
  apiUrls: HyperLiquidApiUrls;
  bridges?: PerpsBridges;
  builders?: PerpsBuilders;
  transportConfig?: HyperLiquidClientServiceOptions['transportConfig'];
};

/**
 * The HyperLiquid exchange. It connects on first use. Each operation is signed only for the account and network that
 * were selected when it began.
 */
export class HyperLiquidProvider implements PerpsProvider {
  readonly protocolId = 'hyperliquid';
  readonly #infrastructure: HyperLiquidProviderOptions['infrastructure'];
  readonly #reports: Reports;
  readonly #bridges: PerpsBridges;
  readonly #clients: HyperLiquidClientService;
  readonly #wallet: HyperLiquidWalletService;
  readonly #session: HyperLiquidSession;
  readonly #feeds: HyperLiquidSubscriptionService;
  readonly #books: AggregatedOrderBookConnection;
  readonly #markets: HyperLiquidMarkets;
  readonly #accounts: HyperLiquidAccounts;
  readonly #fees: HyperLiquidFees;
  readonly #setup: TradingSetup;
  readonly #treasury: Treasury;
  readonly #orders: OrderDesk;
  readonly #positions: PositionDesk;
  readonly #chases: ChaseDesk;
  readonly #strategies: StrategyDesk;

  /**
   * The order of construction matters. A service passed directly, such as the feeds given to the
   * markets, must already exist, while one built later is reached through a closure that reads the
   * field when it is called. The session, for example, is created before the markets and the setup
   * that its setUp callback uses, so that callback must not run during construction.
   */
  constructor({
    infrastructure,
    wallet,
    isTestnet = false,
    apiUrls,
    bridges = HYPERLIQUID_BRIDGE_CONTRACTS,
    builders = {},
    transportConfig,
    hip3Enabled = false,
    allowlistMarkets = [],
    blocklistMarkets = [],
  }: HyperLiquidProviderOptions) {
    this.#infrastructure = infrastructure;
    this.#bridges = bridges;
    this.#clients = new HyperLiquidClientService(infrastructure, { isTestnet, apiUrls, transportConfig });
    this.#wallet = new HyperLiquidWalletService(wallet, { isTestnet });
    // A function rather than the isTestnet argument, since that argument keeps its initial value
    // after toggleTestnet.
    const isTestnetMode = () => this.#clients.isTestnetMode();
    const reports = createReports('HyperLiquidProvider', infrastructure, isTestnetMode);
    this.#reports = reports;
    // Mode and URL are read on each call, so a client created after a network switch goes to the
    // new network.
    const createStandaloneInfo = () =>
      createStandaloneInfoClient({
        isTestnet: isTestnetMode(),
        apiUrl: apiUrls[isTestnetMode() ? 'testnet' : 'mainnet'],
      });

    const shared = { clients: this.#clients, wallet: this.#wallet, reports };
    this.#session = new HyperLiquidSession({ ...shared, createStandaloneInfo, setUp: (trader) => this.#setUp(trader) });
    const getInfo: HyperLiquidSession['getInfo'] = (options) => this.#session.getInfo(options);
    this.#feeds = new HyperLiquidSubscriptionService({
      ...shared,
      reports: createReports('HyperLiquidSubscriptionService', infrastructure, isTestnetMode),
      discoverDexs: () => this.#discoverDexs(),
      // An empty dex name is turned into null before the lookup; other names pass unchanged. The
      // markets do not exist yet at this point, hence the closure.
      loadMeta: (dex, options) => this.#markets.getCachedMeta({ dexName: dex || null, ...options }),
    });
    this.#books = new AggregatedOrderBookConnection({ apiUrls, isTestnet: isTestnetMode, transportConfig });
    this.#markets = new HyperLiquidMarkets({
      reports,
      formatters: infrastructure.marketDataFormatters,
      feeds: this.#feeds,
      hip3: { hip3Enabled, allowlistMarkets, blocklistMarkets },
      getInfo,
      createStandaloneInfo,
    });
    const reading = { ...shared, markets: this.#markets, feeds: this.#feeds, getInfo };
    this.#accounts = new HyperLiquidAccounts({ ...reading, createStandaloneInfo });
    this.#fees = new HyperLiquidFees({ ...reading, builders, isTestnet: isTestnetMode });

    this.#setup = new TradingSetup({ builders, feeds: this.#feeds, reports });
    this.#treasury = new Treasury({ ...reading, accounts: this.#accounts });
    const trading = {
      ...reading,
      session: this.#session,
      accounts: this.#accounts,
      treasury: this.#treasury,
      setup: this.#setup,
      // Handed over as a function so that the desks see a discount set after construction instead
      // of a copy from startup.
      getDiscountBips: () => this.#fees.discountBips,
    };
    this.#orders = new OrderDesk(trading);
    this.#positions = new PositionDesk({ ...trading, orders: this.#orders });
    this.#chases = new ChaseDesk({ ...trading, orders: this.#orders });
    this.#strategies = new StrategyDesk({ ...trading, orders: this.#orders, chases: this.#chases });

    // Termination is only logged here. Subscriptions are restored by the reconnect callback below,
    // once there is a connection again.
    this.#clients.setOnTerminateCallback((error) =>
      reports.log('[HyperLiquidProvider] WebSocket terminated', { error: error.message }),
    );
    this.#clients.setOnReconnectCallback(() => this.#restoreSubscriptions());
  }

  /**
   * Run by the session with the trader it is preparing. A mapping that returns false does not stop
   * the setup, but the result is true only if both succeed; a mapping that throws skips the setup.
   * User signing is not allowed for a hardware wallet.
   */
  async #setUp(trader: Parameters<TradingSetup['run']>[0]): Promise<boolean> {
    const isMapped = await this.#markets.buildAssetMapping();
    const isSetUp = await this.#setup.run(trader, { allowUserSigning: !this.#wallet.isSelectedHardwareWallet() });
    this.#reports.log('[ensureReady] Initialization complete');
    return isMapped && isSetUp;
  }

  /**
   * Lists the named DEXs for the feeds, dropping the null entry. It throws when the list is not
   * fully known, so that the feeds cannot take a partial list for the complete one. That check
   * comes after the await because loading the list can change the answer.
   */
  async #discoverDexs(): Promise<DiscoveredDex[]> {
    const dexs = (await this.#markets.getValidatedDexs()).filter((dex) => dex !== null);
    if (!this.#markets.knowsAllDexs) throw new Error('The list of DEXs is not known');
    // A failed lookup yields undefined, meaning unknown, which stays distinct from false. It also
    // keeps one failing DEX from rejecting the Promise.all for the others.
    const readCollateral = (dex: string) => this.#markets.isUsdcCollateralDex(dex).catch(() => undefined);
    return Promise.all(dexs.map(async (dex) => ({ dex, isUsdc: await readCollateral(dex) })));
  }

  /**
   * Catches its own errors, as it runs from a reconnect callback where a rejection might go
   * unhandled. The stream channels are cleared only after the subscriptions are back; if restoring
   * fails, they are left as they were.
   */
  async #restoreSubscriptions(): Promise<void> {
    this.#reports.log('[HyperLiquidProvider] WebSocket reconnected, restoring subscriptions');
    try {
      await this.#feeds.restoreSubscriptions();
      this.#infrastructure.streamManager.clearAllChannels();
    } catch (error) {
      const { message } = ensureError(error);
      this.#reports.log('[HyperLiquidProvider] Failed to restore subscriptions', { error: message });
    }
  }

  /** Ends the provider for good: afterwards it only answers standalone reads. */
  async disconnect(): Promise<PerpsOutcome> {
    try {
      // Retiring comes before the first await, so it has been requested before other code can run.
      // The clients are disconnected last, because ending the chases may still need the connection
      // to cancel orders.
      this.#wallet.retire();
      await this.#letGo();
      await this.#clients.disconnect();
      return { success: true };
    } catch (error) {
      return createErrorResult(error, { success: false });
    }
  }

  /**
   * Errors come back as a failed outcome rather than a rejection. On failure the mode is read
   * again from the client service, so the caller learns which network it is on and not which one
   * was requested.
   */
  async toggleTestnet(): Promise<PerpsOutcome & { isTestnet: boolean }> {
    const isTestnet = !this.#clients.isTestnetMode();
    try {
      // Must precede the switch: the chases belong to the old network, and their orders have to be
      // cancelled there.
      await this.#letGo();
      // The client service and the wallet service each keep their own mode, so both must be set
      // together. Otherwise requests and signatures could be meant for different networks.
      this.#clients.setTestnetMode(isTestnet);
      this.#wallet.setTestnetMode(isTestnet);
      // Asset ids differ between networks.
      this.#markets.clear();
      this.#fees.clear();
      return { success: true, isTestnet };
    } catch (error) {
      return createErrorResult(error, { success: false, isTestnet: this.#clients.isTestnetMode() });
    }
  }

  /** Ends chases and feeds, which would otherwise continue. */
  async #letGo(): Promise<void> {
    this.#wallet.revokeAdapters();
    // Offline, cancelling the last orders must not block the end.
    await Promise.race([this.#chases.endAll(), wait(PATIENCE_MS)]);
    this.#feeds.clear();
    this.#books.close();
    this.#session.reset();
  }

  /**
   * Resolves when the transport is ready within the limit and rejects otherwise. A timeout is
   * recognised by the start of its message, so that text must stay in step with the client
   * service; it becomes CONNECTION_TIMEOUT, while other errors are rethrown unchanged.
   */
  async ping(timeoutMs: number = PERPS_CONSTANTS.WebsocketPingTimeoutMs): Promise<void> {
    await this.#session.ensureClientsInitialized();
    this.#reports.log(`HyperLiquid: WebSocket health check ping starting (timeout: ${timeoutMs}ms)`);
    try {
      await this.#clients.ensureTransportReady({ timeoutMs });
      this.#reports.log('HyperLiquid: WebSocket health check ping succeeded');
    } catch (error) {
      if (!ensureError(error).message.startsWith('WebSocket transport ready timeout')) {
        this.#reports.log('HyperLiquid: WebSocket health check ping failed');
        throw error;
      }
      this.#reports.log(`HyperLiquid: WebSocket health check ping timed out after ${timeoutMs}ms`);
      throw perpsError(PERPS_ERROR_CODES.CONNECTION_TIMEOUT);
    }
  }

  /**
   * Reports readiness without starting a connection, and turns failures into a result. If either
   * client getter throws, all three flags are false and the error message is included. If the
   * clients exist but no account can be read, only ready is false.
   */
  async isReadyToTrade(): Promise<PerpsReadiness> {
    try {
      this.#clients.getInfoClient();
      this.#clients.getExchangeClient();
    } catch (error) {
      const { message } = ensureError(error);
      return { ready: false, walletConnected: false, networkSupported: false, error: message };
    }
    const isAccountConnected = await this.getCurrentAccountId().then(
      () => true,
      (error) => {
        this.#reports.log('Account not connected:', { error: ensureError(error).message });
        return false;
      },
    );
    return { ready: isAccountConnected, walletConnected: true, networkSupported: true };
  }

  getCurrentAccountId(): Promise<string> {
    return this.#wallet.getCurrentAccountId();
  }

  getWebSocketConnectionState(): WebSocketConnectionState {
    return this.#clients.getConnectionState();
  }

  /**
   * Field initialisers run before the constructor body, when the services are still undefined. The
   * arrow function puts off reading the field until it is needed; passing the service itself would
   * hand over undefined. The other passOn fields rely on the same thing.
   */
  readonly subscribeToConnectionState = passOn(() => this.#clients, 'subscribeToConnectionState');

  /**
   * The clients are initialised first, so that a call made before any other use has something to
   * reconnect.
   */
  async reconnect(): Promise<void> {
    await this.#session.ensureClientsInitialized();
    await this.#clients.reconnect();
  }

  readonly setLiveDataConfig = passOn(() => this.#feeds, 'setLiveDataConfig');

  readonly getPositions = passOn(() => this.#accounts, 'getPositions');
  readonly getAccountState = passOn(() => this.#accounts, 'getAccountState');
  readonly getMarkets = passOn(() => this.#markets, 'getMarkets');
  readonly getMarketDataWithPrices = passOn(() => this.#markets, 'getMarketDataWithPrices');
  readonly getOrderFills = passOn(() => this.#accounts, 'getOrderFills');
  readonly getOrFetchFills = passOn(() => this.#accounts, 'getOrFetchFills');
  /**
   * An arrow function held in a field keeps its this even when a caller detaches it from the
   * provider.
   */
  getOrders: PerpsProvider['getOrders'] = (params, options) => this.#accounts.getOrders(params, options);
  readonly getOpenOrders = passOn(() => this.#accounts, 'getOpenOrders');
  readonly getFunding = passOn(() => this.#accounts, 'getFunding');
  readonly getUserHistory = passOn(() => this.#accounts, 'getUserHistory');
  readonly getHistoricalPortfolio = passOn(() => this.#accounts, 'getHistoricalPortfolio');
  readonly getUserNonFundingLedgerUpdates = passOn(() => this.#accounts, 'getUserNonFundingLedgerUpdates');
  readonly getAvailableDexs = passOn(() => this.#markets, 'getAvailableDexs');
  /**
   * Goes straight to the client service, bypassing the accounts and markets, so it has to make
   * sure itself that the clients are initialised.
   */
  fetchHistoricalCandles: NonNullable<PerpsProvider['fetchHistoricalCandles']> = async (request) => {
    await this.#session.ensureClientsInitialized();
    return this.#clients.fetchHistoricalCandles(request);
  };

  /** Includes the minimum, since the bridge loses smaller deposits. */
  getDepositRoutes(params?: PerpsPathFilter): PerpsAssetRoute[] {
    const { MinAmount: minAmount, EstimatedMinutes: estimatedMinutes, FeeAmount, FeeToken } = DEPOSIT_CONSTANTS;
    return this.#getRoutes(params, { minAmount, estimatedMinutes, fees: { fixed: FeeAmount, token: FeeToken } });
  }

  getWithdrawalRoutes(params?: PerpsPathFilter): PerpsAssetRoute[] {
    const { DefaultMinAmount: minAmount, DefaultFeeAmount, DefaultFeeToken } = WITHDRAWAL_CONSTANTS;
    const fees = { fixed: DefaultFeeAmount, token: DefaultFeeToken };
    return this.#getRoutes(params, { minAmount, estimatedMinutes: HYPERLIQUID_WITHDRAWAL_MINUTES, fees });
  }

  /**
   * An explicit isTestnet in the filter wins over the current mode, so testnet routes can be
   * listed while the provider is on mainnet. The resolved value is spread after params, which
   * keeps the asset paths and the bridge on the same network even if the filter holds undefined.
   * The routes returned share one constraints object.
   */
  #getRoutes(params: PerpsPathFilter | undefined, constraints: PerpsAssetRoute['constraints']): PerpsAssetRoute[] {
    const isTestnet = params?.isTestnet ?? this.#clients.isTestnetMode();
    const bridge = this.#bridges[isTestnet ? 'testnet' : 'mainnet'];
    const assetIds = getSupportedPaths({ ...params, isTestnet }, this.#infrastructure.debugLogger);
    return assetIds.map((assetId) => ({ assetId, ...bridge, constraints }));
  }

  readonly calculateLiquidationPrice = passOn(() => this.#fees, 'calculateLiquidationPrice');
  readonly calculateMaintenanceMargin = passOn(() => this.#fees, 'calculateMaintenanceMargin');
  readonly getMaxLeverage = passOn(() => this.#fees, 'getMaxLeverage');
  readonly calculateFees = passOn(() => this.#fees, 'calculateFees');
  readonly setUserFeeDiscount = passOn(() => this.#fees, 'setUserFeeDiscount');
  readonly setUserFeeResolution = passOn(() => this.#fees, 'setUserFeeResolution');
  readonly clearFeeCache = passOn(() => this.#fees, 'clearFeeCache');

  async validateOrder(params: PerpsOrderParams): Promise<PerpsValidationResult> {
    // The bare name refers to the imported function, not to this method, so there is no recursion.
    return validateOrder(params, this.#network);
  }

  validateClosePosition: PerpsProvider['validateClosePosition'] = async (params) =>
    validateClosePosition(params, this.#network);

  /**
   * Checks run from general to specific, and the first failure is returned. The general check
   * comes first, so the amount is parsed only after passing it. The balance is not looked at here;
   * withdraw does that once it has a trader.
   */
  async validateWithdrawal(params: PerpsWithdrawParams): Promise<PerpsValidationResult> {
    const { debugLogger } = this.#infrastructure;
    const given = validateWithdrawalParams(params, debugLogger);
    if (!given.isValid) return given;
    // Counts the digits after the point: "12" has none and gives 0, "12.345" gives 3. A count
    // equal to USDC_DECIMALS is still accepted.
    const hasTooManyDecimals = (params.amount.split('.')[1]?.length ?? 0) > USDC_DECIMALS;
    const isEnough = Number(params.amount) >= Number(WITHDRAWAL_CONSTANTS.DefaultMinAmount);
    // A malformed amount, too many decimals and an amount below the minimum all give the same
    // error code. An amount equal to the minimum passes.
    if (!isPositiveDecimal(params.amount) || hasTooManyDecimals || !isEnough) {
      return { isValid: false, error: PERPS_ERROR_CODES.WITHDRAW_AMOUNT_POSITIVE };
    }
    return validateAssetSupport(params.assetId, this.getWithdrawalRoutes(), debugLogger);
  }

  /**
   * Validation precedes ensureReady, so an order that fails it does not trigger connecting or
   * trading setup. The trader obtained afterwards is passed on explicitly, which ties the
   * placement to the account it was opened for.
   */
  async placeOrder(params: PerpsOrderParams): Promise<PerpsOrderResult> {
    const { symbol, orderType, isBuy } = params;
    try {
      this.#reports.log('Provider: Validating order before placement:', { symbol, orderType, isBuy });
      const validation = await this.validateOrder(params);
      if (!validation.isValid) throw new Error(validation.error ?? 'Order validation failed at provider level');
      const trader = await this.#session.ensureReady();
      // The await is needed: returning the bare promise would let a rejection from a desk bypass
      // the catch below.
      return await (isStrategyOrderType(orderType)
        ? this.#strategies.placeStrategyOrder(trader, params, orderType)
        : this.#orders.place(trader, params));
    } catch (error) {
      return this.#orders.fail(error, 'placeOrder', { symbol, orderType, isBuy });
    }
  }

  editOrder: PerpsProvider['editOrder'] = (params) => this.#orders.edit(params);

  /**
   * The caller must pass the order type for a strategy, as it alone decides which desk receives
   * the id.
   */
  cancelOrder: PerpsProvider['cancelOrder'] = (params) =>
    isStrategyOrderType(params.orderType) ? this.#strategies.cancelStrategyOrder(params) : this.#orders.cancel(params);

  /** A strategy's id is not an order id of the exchange, so strategies are cancelled one by one. */
  cancelOrders: NonNullable<PerpsProvider['cancelOrders']> = async (orders) => {
    const plain = orders.filter(({ orderType }) => !isStrategyOrderType(orderType));
    const strategies = orders.filter(({ orderType }) => isStrategyOrderType(orderType));
    // The returned array is extended below, so plain orders come before strategies whatever the
    // input order: a strategy A followed by a plain order B is reported as B, then A. Callers
    // should match results by orderId, not by position.
    const { results } = await this.#orders.cancelMany(plain);
    for (const params of strategies) {
      const { success, error } = await this.#strategies.cancelStrategyOrder(params);
      results.push({ orderId: params.orderId, symbol: params.symbol, success, ...(error && { error }) });
    }
    // Summarised again over the combined list, since the totals from cancelMany cover the plain
    // orders alone.
    return summarize(results);
  };

  closePosition: PerpsProvider['closePosition'] = (params) => this.#positions.close(params);
  closePositions: PerpsProvider['closePositions'] = (params) => this.#positions.closeMany(params);
  flipPosition: PerpsProvider['flipPosition'] = (params) => this.#positions.flip(params);
  updatePositionTPSL: PerpsProvider['updatePositionTPSL'] = (params) => this.#positions.updateTPSL(params);
  readonly updateMargin = passOn(() => this.#positions, 'updateMargin');

  /**
   * Validates the request, opens a trader, checks the balance, then hands over to the treasury. A
   * failure at any step goes through the shared fail handler, with only the asset id as context.
   */
  async withdraw(params: PerpsWithdrawParams): Promise<PerpsWithdrawResult> {
    try {
      const validation = await this.validateWithdrawal(params);
      if (!validation.isValid) throw perpsError(validation.error);
      const trader = await this.#session.openTrader();
      // Asks for the trader's own account rather than the current selection, so the balance
      // checked belongs to the account that withdraws, even if the user switches meanwhile.
      const { withdrawableBalance } = await this.#accounts.getAccountState({ accountId: trader.user });
      const { debugLogger } = this.#infrastructure;
      const covered = validateBalance(Number(params.amount), Number(withdrawableBalance), debugLogger);
      if (!covered.isValid) throw perpsError(covered.error);
      return await this.#treasury.withdraw(trader, params);
    } catch (error) {
      return this.#orders.fail(error, 'withdraw', { assetId: params.assetId });
    }
  }

  transferBetweenDexs: NonNullable<PerpsProvider['transferBetweenDexs']> = async (params) => {
    try {
      if (!isPositiveDecimal(params.amount)) throw new Error(`Invalid amount: ${params.amount}`);
      // The trader is awaited before the transfer is called, so a failure to open it means that no
      // transfer is attempted.
      await this.#treasury.transferBetweenDexs(await this.#session.openTrader(), params);
      return { success: true };
    } catch (error) {
      return this.#orders.fail(error, 'transferBetweenDexs', params);
    }
  };

  readonly subscribeToPrices = passOn(() => this.#feeds, 'subscribeToPrices');
  readonly subscribeToPositions = passOn(() => this.#feeds, 'subscribeToPositions');
  readonly subscribeToOrderFills = passOn(() => this.#feeds, 'subscribeToOrderFills');
  readonly subscribeToOrders = passOn(() => this.#feeds, 'subscribeToOrders');
  readonly subscribeToAccount = passOn(() => this.#feeds, 'subscribeToAccount');
  readonly subscribeToOICaps = passOn(() => this.#feeds, 'subscribeToOICaps');
  readonly subscribeToCandles = passOn(() => this.#feeds, 'subscribeToCandles');
  /**
   * Order books use their own connection, apart from the other feeds, which is why the teardown
   * closes them separately.
   */
  subscribeToOrderBook: PerpsProvider['subscribeToOrderBook'] = (params) => this.#books.subscribe(params);

  /**
   * Computed on each read, so validation follows a network switch without a stored copy to update.
   */
  get #network(): PerpsNetwork {
    return this.#clients.isTestnetMode() ? 'testnet' : 'mainnet';
  }
}
