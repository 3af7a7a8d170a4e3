/*
 * Presents several perps providers as one. Account and market reads go to all of them at once, and
 * each item is tagged with the id of its provider; that id later routes a trade on the item back
 * to the same provider. Calls that cannot be combined, such as fee calculations or candles, go to
 * the default provider. Live data passes through a multiplexer, which receives the list of
 * providers at the moment of subscribing. Optional provider methods that are absent lead to a
 * fallback result or, for historical candles, to an error.
 */
import { passOn } from '@nembra/controller-host';
import { WebSocketConnectionState } from '../constants/connection';
import { aggregateAccountStates } from '../hyperliquid/accountBalances';
import type { PerpsPlatformDependencies } from '../types/platform';
import type { PerpsAccountReadParams, PerpsProvider } from '../types/provider';
import type {
  PerpsAccountState,
  PerpsCancelOrderParams,
  PerpsOrderParams,
  PerpsOrderResult,
  PerpsOutcome,
  PerpsProviderId,
} from '../types/records';
import { ensureError } from '../utils/errors';
import { summarize } from '../utils/summarize';
import { ProviderRouter } from './ProviderRouter';
import { type ActiveProviders, SubscriptionMultiplexer, tag } from './SubscriptionMultiplexer';

export type AggregatedPerpsProviderOptions = {
  /** The controller's own map: providers added to it later are used too. */
  providers: ReadonlyMap<PerpsProviderId, PerpsProvider>;
  defaultProvider: PerpsProviderId;
  aggregationMode?: 'all';
  infrastructure: Pick<PerpsPlatformDependencies, 'logger' | 'debugLogger'>;
};

/** Combines all providers: reads from each of them, and sends each trade to one. */
export class AggregatedPerpsProvider implements PerpsProvider {
  readonly protocolId = 'aggregated';
  /**
   * Kept whole so that each call reads the providers map anew.
   */
  readonly #options: AggregatedPerpsProviderOptions;
  readonly #router: ProviderRouter;
  readonly #multiplexer: SubscriptionMultiplexer;

  constructor(options: AggregatedPerpsProviderOptions) {
    const { providers, defaultProvider, aggregationMode = 'all', infrastructure } = options;
    this.#options = options;
    this.#router = new ProviderRouter({ providers, defaultProvider, debugLogger: infrastructure.debugLogger });
    this.#multiplexer = new SubscriptionMultiplexer(infrastructure.logger);
    // The ids are copied for the log entry only; they do not limit which providers are used later.
    const data = { providers: [...providers.keys()], defaultProvider, aggregationMode };
    infrastructure.debugLogger.log('[AggregatedPerpsProvider] Initialized', data);
  }

  get #active(): ActiveProviders {
    // Copies the map into a list of id and provider pairs. A caller that holds the list keeps
    // stable indexes even if the map changes while it waits.
    return [...this.#options.providers];
  }

  get #default(): PerpsProvider {
    // Resolved on each access by a route without a requested provider, so no provider is stored
    // here.
    return this.#router.route().provider;
  }

  /**
   * Leaves out providers that fail. Throws when all fail: an empty list would look like an account without positions.
   */
  async #readAll<Answer>(
    operation: string,
    read: (provider: PerpsProvider) => Promise<Answer>,
    { mustBeComplete = false }: PerpsAccountReadParams = {},
  ): Promise<{ providerId: PerpsProviderId; answer: Answer }[]> {
    // Read once, because the results are matched to providers by index after the wait.
    const active = this.#active;
    // The async wrapper turns a synchronous throw of a provider into a rejection, so it counts as
    // that provider's failure and does not stop the others. The results keep the order of the
    // list.
    const settled = await Promise.allSettled(active.map(async ([, provider]) => read(provider)));
    const failures = settled.flatMap((result, index) => {
      if (result.status === 'fulfilled') return [];
      const text = `[AggregatedPerpsProvider] ${operation} failed for provider ${index}`;
      this.#options.infrastructure.debugLogger.log(text, { error: ensureError(result.reason).message });
      return [result.reason];
    });
    // With three providers and one failure, the two answers are returned, unless the caller
    // demands completeness. The error thrown is the first in provider order, not in time. The
    // check for more than zero matters without providers: 0 failures of 0 would otherwise throw
    // undefined, whereas now the result is an empty list.
    if (failures.length > 0 && (mustBeComplete || failures.length === active.length)) throw failures[0];
    return settled.flatMap((result, index) => {
      // The index still points to the provider that gave this result, since failed results have
      // not been removed yet.
      const [providerId] = active[index] ?? [];
      return result.status === 'fulfilled' && providerId ? { providerId, answer: result.value } : [];
    });
  }

  async #readLists<Item extends object>(
    operation: string,
    read: (provider: PerpsProvider) => Promise<Item[]>,
    params?: PerpsAccountReadParams,
  ): Promise<(Item & { providerId: PerpsProviderId })[]> {
    const answers = await this.#readAll(operation, read, params);
    // Joins the lists in provider order without sorting, so items of different providers are not
    // interleaved by time.
    return answers.flatMap(({ answer, providerId }) => tag(answer, providerId));
  }

  /**
   * The parameters are used twice: each provider gets them, and the shared reader takes the demand
   * for completeness from them.
   */
  getPositions: PerpsProvider['getPositions'] = (params) =>
    this.#readLists('getPositions', (provider) => provider.getPositions(params), params);
  getOpenOrders: PerpsProvider['getOpenOrders'] = (params) =>
    this.#readLists('getOpenOrders', (provider) => provider.getOpenOrders(params), params);
  getMarketDataWithPrices: PerpsProvider['getMarketDataWithPrices'] = (params) =>
    this.#readLists('getMarketDataWithPrices', (provider) => provider.getMarketDataWithPrices(params));
  /**
   * No completeness option is handed to the shared reader here, so one failing provider is left
   * out as long as another answers.
   */
  getOrderFills: PerpsProvider['getOrderFills'] = (params, options) =>
    this.#readLists('getOrderFills', (provider) => provider.getOrderFills(params, options));
  getOrFetchFills: PerpsProvider['getOrFetchFills'] = (params) =>
    this.#readLists('getOrFetchFills', (provider) => provider.getOrFetchFills(params));
  getOrders: PerpsProvider['getOrders'] = (params, options) =>
    this.#readLists('getOrders', (provider) => provider.getOrders(params, options));
  getFunding: PerpsProvider['getFunding'] = (params, options) =>
    this.#readLists('getFunding', (provider) => provider.getFunding(params, options));
  getUserHistory: PerpsProvider['getUserHistory'] = (params) =>
    this.#readLists('getUserHistory', (provider) => provider.getUserHistory(params), params).catch((error) => {
      // Without the demand for completeness, even the failure of all providers gives an empty
      // history, unlike the other list reads, which throw then.
      if (params?.mustBeComplete) throw error;
      return [];
    });

  /** Returns each market of a provider once. */
  getMarkets: PerpsProvider['getMarkets'] = async (params) => {
    const markets = await this.#readLists('getMarkets', (provider) => provider.getMarkets(params));
    const seen = new Set<string>();
    return markets.filter(({ providerId, name }) => {
      // The provider is part of the key because two providers can both list a market with the same
      // name. If one lists "BTC" twice and another once, two entries remain.
      const key = `${providerId} ${name}`;
      const isFirst = !seen.has(key);
      seen.add(key);
      return isFirst;
    });
  };

  /** Returns the sum of all accounts. */
  getAccountState: PerpsProvider['getAccountState'] = async (params) => {
    // A failed provider is missing from the sum, so a caller that needs the full total must demand
    // completeness.
    const answers = await this.#readAll('getAccountState', (provider) => provider.getAccountState(params), params);
    // The tagging helper works on lists, so each account is wrapped in one and flattened again.
    // The non-null assertion relies on at least one provider: then the read either throws or gives
    // at least one account.
    return joinAccounts(answers.flatMap(({ answer, providerId }) => tag([answer], providerId)))!;
  };

  async placeOrder(params: PerpsOrderParams): Promise<PerpsOrderResult> {
    const { providerId, provider } = this.#router.route(params.providerId);
    // Logs both ids, so that an order without a requested provider can still be traced to the one
    // that got it.
    const data = { requestedProvider: params.providerId, actualProvider: providerId, symbol: params.symbol };
    this.#options.infrastructure.debugLogger.log('[AggregatedPerpsProvider] placeOrder routing', data);
    // The id comes after the spread, so the result names the provider that was really used,
    // whatever the provider itself reported.
    return { ...(await provider.placeOrder(params)), providerId };
  }

  /**
   * The provider id is taken from the new order, so the edited order must carry the id of the
   * exchange that holds it.
   */
  editOrder: PerpsProvider['editOrder'] = (params) =>
    this.#act(params.newOrder.providerId, (provider) => provider.editOrder(params));
  cancelOrder: PerpsProvider['cancelOrder'] = (params) =>
    this.#act(params.providerId, (provider) => provider.cancelOrder(params));
  closePosition: PerpsProvider['closePosition'] = (params) =>
    this.#act(params.providerId, (provider) => provider.closePosition(params));
  /**
   * The id comes from the position itself, which has it if it was read through this class.
   */
  flipPosition: PerpsProvider['flipPosition'] = (params) =>
    this.#act(params.position.providerId, (provider) => provider.flipPosition(params));
  updatePositionTPSL: PerpsProvider['updatePositionTPSL'] = (params) =>
    this.#act(params.providerId, (provider) => provider.updatePositionTPSL(params));
  /**
   * Returns the provider's answer as it is, without adding the provider id as the trades above do.
   */
  updateMargin: PerpsProvider['updateMargin'] = (params) =>
    this.#router.route(params.providerId).provider.updateMargin(params);
  withdraw: PerpsProvider['withdraw'] = (params) => this.#router.route(params.providerId).provider.withdraw(params);
  /**
   * If the default provider lacks the method, the optional call gives undefined, and the caller
   * gets a failed result instead of an exception.
   */
  transferBetweenDexs: NonNullable<PerpsProvider['transferBetweenDexs']> = async (params) =>
    (await this.#default.transferBetweenDexs?.(params)) ?? { success: false, error: 'Transfer not supported' };

  async #act<Result extends object>(
    requested: PerpsProviderId | undefined,
    act: (provider: PerpsProvider) => Promise<Result>,
  ): Promise<Result & { providerId: PerpsProviderId }> {
    // Routing happens inside the async method, so an error thrown there reaches the caller as a
    // rejection.
    const { providerId, provider } = this.#router.route(requested);
    return { ...(await act(provider)), providerId };
  }

  /** Cancels each order at the provider that placed it: another exchange may use the same id for another order. */
  cancelOrders: NonNullable<PerpsProvider['cancelOrders']> = async (orders) => {
    // Grouped by the routed provider and not by the id in the order, so an order without an id
    // joins the batch of the provider it is routed to.
    const groups = new Map<PerpsProvider, PerpsCancelOrderParams[]>();
    for (const order of orders) {
      const { provider } = this.#router.route(order.providerId);
      groups.set(provider, [...(groups.get(provider) ?? []), order]);
    }
    // A provider without batch cancelling yields one failed result per order, so no order is
    // missing from the summary.
    const cancelGroup = async ([provider, group]: [PerpsProvider, PerpsCancelOrderParams[]]) =>
      (await provider.cancelOrders?.(group))?.results ??
      group.map(({ orderId, symbol }) => ({ orderId, symbol, success: false, error: 'Batch cancel not supported' }));
    // The batches run in parallel, but the results follow the groups and not the input: orders for
    // providers A, B, A come back as A, A, B.
    return summarize((await Promise.all([...groups].map(cancelGroup))).flat());
  };

  closePositions: PerpsProvider['closePositions'] = async (params) => {
    // Every provider gets the same request, because symbols alone do not tell where a position is
    // open. A rejection by one of them rejects the whole call.
    const closed = await Promise.all(this.#active.map(([, provider]) => provider.closePositions(params)));
    const results = closed.flatMap((one) => one.results);
    // The position may be open at only one of the providers.
    const isDone = (symbol: string) => results.some((result) => result.symbol === symbol && result.success);
    // For named symbols, a failure is dropped if another provider closed that symbol. If "ETH"
    // fails at the first provider and succeeds at the second, only the success counts; if it fails
    // at both, both failures stay. Without named symbols nothing is dropped.
    return summarize(results.filter(({ symbol, success }) => success || !params.symbols || !isDone(symbol)));
  };

  async disconnect(): Promise<PerpsOutcome> {
    // Waits for all of them even if one rejects, so that one failure does not keep the others from
    // being awaited.
    const ended = await Promise.allSettled(this.#active.map(([, provider]) => provider.disconnect()));
    this.#multiplexer.clearCache();
    // One successful provider is enough for success; without providers the result is a failure.
    return { success: ended.some((result) => result.status === 'fulfilled' && result.value.success) };
  }

  toggleTestnet: PerpsProvider['toggleTestnet'] = async () => {
    const toggled = await Promise.all(this.#active.map(([, provider]) => provider.toggleTestnet()));
    // The first provider's answer stands for all; without providers this is false.
    const { isTestnet = false } = toggled[0] ?? {};
    const failed = toggled.find(({ success }) => !success);
    // The first failure in provider order gives the error details, but the network flag is still
    // the first provider's, because it comes after the spread.
    return failed ? { ...failed, isTestnet } : { success: true, isTestnet };
  };

  /**
   * Passes a function and not the provider, because field initializers run before the constructor
   * body: reading the default provider at this point would find no router yet.
   */
  readonly ping = passOn(() => this.#default, 'ping');
  readonly isReadyToTrade = passOn(() => this.#default, 'isReadyToTrade');
  readonly getCurrentAccountId = passOn(() => this.#default, 'getCurrentAccountId');
  getWebSocketConnectionState = (): WebSocketConnectionState =>
    this.#default.getWebSocketConnectionState?.() ?? WebSocketConnectionState.Disconnected;
  subscribeToConnectionState: NonNullable<PerpsProvider['subscribeToConnectionState']> = (listener) => {
    // Held in a constant so that the check and the subscription concern the same provider.
    const provider = this.#default;
    if (provider.subscribeToConnectionState) return provider.subscribeToConnectionState(listener);
    // Without support for this subscription the listener is called just once, before this method
    // returns, and the returned unsubscribe function has nothing to undo.
    listener(this.getWebSocketConnectionState(), 0);
    return () => {};
  };
  reconnect = async (): Promise<void> => {
    // A provider without this method contributes undefined, which Promise.all accepts as already
    // done.
    await Promise.all(this.#active.map(([, provider]) => provider.reconnect?.()));
  };
  setLiveDataConfig: PerpsProvider['setLiveDataConfig'] = (config) => {
    for (const [, provider] of this.#active) provider.setLiveDataConfig(config);
  };

  /**
   * Lack of support gives zero values instead of an error, so a caller cannot tell it from a real
   * zero by the value alone.
   */
  getHistoricalPortfolio: NonNullable<PerpsProvider['getHistoricalPortfolio']> = async (params) =>
    (await this.#default.getHistoricalPortfolio?.(params)) ?? { accountValue1dAgo: '0', timestamp: 0 };
  getAvailableDexs: NonNullable<PerpsProvider['getAvailableDexs']> = async (params) =>
    (await this.#default.getAvailableDexs?.(params)) ?? [];
  getUserNonFundingLedgerUpdates: NonNullable<PerpsProvider['getUserNonFundingLedgerUpdates']> = async (params) =>
    (await this.#default.getUserNonFundingLedgerUpdates?.(params)) ?? [];
  fetchHistoricalCandles: NonNullable<PerpsProvider['fetchHistoricalCandles']> = async (request) => {
    const candles = await this.#default.fetchHistoricalCandles?.(request);
    // Only a missing result throws. An empty list is truthy and is returned, so "no candles" and
    // "not supported" stay distinct.
    if (!candles) throw new Error('Historical candles not supported by provider');
    return candles;
  };
  readonly getDepositRoutes = passOn(() => this.#default, 'getDepositRoutes');
  readonly getWithdrawalRoutes = passOn(() => this.#default, 'getWithdrawalRoutes');

  readonly calculateLiquidationPrice = passOn(() => this.#default, 'calculateLiquidationPrice');
  readonly calculateMaintenanceMargin = passOn(() => this.#default, 'calculateMaintenanceMargin');
  readonly getMaxLeverage = passOn(() => this.#default, 'getMaxLeverage');
  readonly calculateFees = passOn(() => this.#default, 'calculateFees');
  /**
   * Validation takes the same route as the trade, so an order is checked by the rules of the
   * provider that would receive it.
   */
  validateOrder: PerpsProvider['validateOrder'] = (params) =>
    this.#router.route(params.providerId).provider.validateOrder(params);
  validateClosePosition: PerpsProvider['validateClosePosition'] = (params) =>
    this.#router.route(params.providerId).provider.validateClosePosition(params);
  validateWithdrawal: PerpsProvider['validateWithdrawal'] = (params) =>
    this.#router.route(params.providerId).provider.validateWithdrawal(params);

  setUserFeeResolution: NonNullable<PerpsProvider['setUserFeeResolution']> = (resolution) => {
    for (const [, provider] of this.#active) {
      // A provider that takes the full resolution gets only that. Others get just the discount
      // from it, or undefined when there is no resolution.
      if (provider.setUserFeeResolution) provider.setUserFeeResolution(resolution);
      else provider.setUserFeeDiscount?.(resolution?.discountBips);
    }
  };
  setUserFeeDiscount: NonNullable<PerpsProvider['setUserFeeDiscount']> = (discountBips) => {
    for (const [, provider] of this.#active) provider.setUserFeeDiscount?.(discountBips);
  };
  clearFeeCache: NonNullable<PerpsProvider['clearFeeCache']> = (userAddress) => {
    for (const [, provider] of this.#active) provider.clearFeeCache?.(userAddress);
  };

  /**
   * The list is copied when subscribing, so a provider added to the map afterwards is not part of
   * this subscription.
   */
  subscribeToPrices: PerpsProvider['subscribeToPrices'] = (params) =>
    this.#multiplexer.subscribeToPrices({ ...params, providers: this.#active });
  subscribeToPositions: PerpsProvider['subscribeToPositions'] = (params) =>
    this.#multiplexer.subscribeToPositions({ ...params, providers: this.#active });
  subscribeToOrders: PerpsProvider['subscribeToOrders'] = (params) =>
    this.#multiplexer.subscribeToOrders({ ...params, providers: this.#active });
  subscribeToOrderFills: PerpsProvider['subscribeToOrderFills'] = (params) =>
    this.#multiplexer.subscribeToOrderFills({ ...params, providers: this.#active });
  /**
   * The caller's callback is taken out of the parameters, because the multiplexer delivers a list
   * of accounts while the caller expects a single one.
   */
  subscribeToAccount: PerpsProvider['subscribeToAccount'] = ({ callback, ...params }) =>
    this.#multiplexer.subscribeToAccount({
      ...params,
      providers: this.#active,
      // Runs on each delivery, so the caller gets a newly joined account each time, or null for an
      // empty list.
      callback: (accounts) => callback(joinAccounts(accounts)),
    });
  /**
   * Comes from the default provider alone, without passing the multiplexer, as do the two
   * subscriptions below.
   */
  readonly subscribeToOrderBook = passOn(() => this.#default, 'subscribeToOrderBook');
  readonly subscribeToCandles = passOn(() => this.#default, 'subscribeToCandles');
  readonly subscribeToOICaps = passOn(() => this.#default, 'subscribeToOICaps');
}

/** Returns a single account unchanged; for several, the breakdown lists each provider's part. */
function joinAccounts(accounts: readonly PerpsAccountState[]): PerpsAccountState | null {
  const [first] = accounts;
  // A single account keeps its own provider id; only a real combination is marked as aggregated.
  // No accounts give null.
  if (!first || accounts.length === 1) return first ?? null;
  // Keyed by provider id, so the ids must differ: a second account with the same id would replace
  // the first and be missing from the sum.
  const states = new Map(accounts.map((account) => [account.providerId ?? '', account]));
  return { ...aggregateAccountStates({ states, spotState: undefined, foldsSpot: false }), providerId: 'aggregated' };
}
