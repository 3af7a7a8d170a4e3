/*
 * Wraps the reads of a provider with tracing, error logs, shared requests and updates of the
 * state. Reads of account data and candles run inside `#trace`, histories add the logging of
 * `#readHistory`, and calls such as fee calculations use `#passOn`, which only logs. Histories
 * without bounds share one request per key of `keyOf` and are then copied or cut to the caller's
 * start time. Market data with prices chooses between the terminal's snapshot and the provider.
 * Provider errors reach the caller unless a snapshot can replace the answer, while errors of the
 * terminal service stay in the debug log.
 */
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { PerpsMeasurementName, PerpsTraceNames, PerpsTraceOperations } from '../constants/eventNames';
import { PERFORMANCE_CONFIG, PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsServiceContext } from '../types/context';
import type { PerpsPlatformDependencies } from '../types/platform';
import type {
  PerpsAccountReadParams,
  PerpsCandleRequest,
  PerpsFillsParams,
  PerpsMarketReadParams,
  PerpsOrdersParams,
  PerpsProvider,
  PerpsReadOptions,
} from '../types/provider';
import type {
  PerpsAccountState,
  PerpsAssetRoute,
  PerpsCandleData,
  PerpsFundingRecord,
  PerpsHistoricalPortfolio,
  PerpsMarketData,
  PerpsMarketInfo,
  PerpsOrder,
  PerpsOrderFill,
  PerpsPosition,
} from '../types/records';
import { coalescePerpsRestRequest } from '../utils/coalescePerpsRestRequest';
import { ensureError, isAbortError } from '../utils/errors';
import { generatePerpsId } from '../utils/generatePerpsId';

const DAY_MS = 86_400_000;

type Infrastructure = Pick<
  PerpsPlatformDependencies,
  'logger' | 'debugLogger' | 'tracer' | 'performance' | 'terminalMarketService'
>;
type Request<Params> = { provider: PerpsProvider; params?: Params; context: PerpsServiceContext };
type HistoryRequest<Params> = Request<Params> & PerpsReadOptions;
/**
 * The provider methods that take a single params object and answer with a promise, which the cast
 * in `#passTo` relies on. Methods with another shape, such as `getMaxLeverage`, call `#passOn`
 * themselves.
 */
export type PassedOn =
  | 'calculateLiquidationPrice'
  | 'calculateMaintenanceMargin'
  | 'calculateFees'
  | 'validateOrder'
  | 'validateClosePosition';
export type ParamsOf<Name extends PassedOn> = Parameters<PerpsProvider[Name]>[0];
export type AnswerOf<Name extends PassedOn> = Awaited<ReturnType<PerpsProvider[Name]>>;

/** Reads from the active provider. Failures are reported, stored in the state and thrown again. */
export class MarketDataService {
  readonly #infrastructure: Infrastructure;

  constructor(infrastructure: Infrastructure) {
    this.#infrastructure = infrastructure;
  }

  getPositions({ provider, params, context }: Request<PerpsAccountReadParams>): Promise<PerpsPosition[]> {
    return this.#trace('GetPositions', context, {}, async () => {
      try {
        const positions = await provider.getPositions(params);
        noteOutcome(context, null);
        return positions;
      } catch (error) {
        noteOutcome(context, messageOf(error, PERPS_ERROR_CODES.POSITIONS_FAILED));
        throw error;
      }
    });
  }

  async getOrderFills({
    provider,
    params = {},
    context,
    forceRefresh = false,
  }: HistoryRequest<PerpsFillsParams>): Promise<PerpsOrderFill[]> {
    const { startTime, endTime, limit, aggregateByTime } = params;
    return this.#readHistory('OrderFillsFetch', params, context, async () => {
      // A limit or an end time makes the answer specific to this caller, so the request is neither
      // shared nor filtered afterwards.
      if (limit !== undefined || endTime !== undefined) return provider.getOrderFills(params, { forceRefresh });
      // Rounds the start down to a whole UTC day, so that callers whose start moves during the day
      // share one request. A start of 90,000,000 gives day 1, the request begins at 86,400,000,
      // and `since` removes the fills before 90,000,000.
      const day = startTime === undefined ? undefined : Math.floor(startTime / DAY_MS);
      // Resolved before the key is built. Calls with and without an explicit id then meet under
      // the same key, and two accounts never share an answer.
      const accountId = params.accountId ?? (await provider.getCurrentAccountId());
      const shared = {
        ...params,
        accountId,
        ...(day !== undefined && { startTime: day * DAY_MS }),
      };
      // Aggregated and raw fills are different answers for the same account and day, so they need
      // separate keys.
      const parts = [accountId, aggregateByTime ? 'agg' : 'raw', day === undefined ? 'unbounded' : `s${day}`];
      const fills = await coalescePerpsRestRequest(
        keyOf(context, 'getOrderFills', parts),
        () => provider.getOrderFills(shared, { forceRefresh }),
        { forceRefresh },
      );
      return since(fills, startTime);
    });
  }

  async getOrders({
    provider,
    params = {},
    context,
    forceRefresh = false,
  }: HistoryRequest<PerpsOrdersParams>): Promise<PerpsOrder[]> {
    // `startTime` stays out of `rest`: the shared request asks for orders of any age, one answer
    // serves callers with different start times, and `since` cuts it for each of them.
    const { startTime, endTime, limit, offset, ...rest } = params;
    return this.#readHistory('OrdersFetch', params, context, async () => {
      if ([limit, offset, endTime].some((one) => one !== undefined)) {
        return provider.getOrders(params, { forceRefresh });
      }
      const accountId = params.accountId ?? (await provider.getCurrentAccountId());
      const orders = await coalescePerpsRestRequest(
        keyOf(context, 'getOrders', [accountId]),
        () => provider.getOrders({ ...rest, accountId }, { forceRefresh }),
        { forceRefresh },
      );
      return since(orders, startTime);
    });
  }

  async getFunding({
    provider,
    params = {},
    context,
    forceRefresh = false,
  }: HistoryRequest<PerpsOrdersParams>): Promise<PerpsFundingRecord[]> {
    const { startTime, endTime, limit, offset } = params;
    return this.#readHistory('FundingFetch', params, context, async () => {
      // Unlike in `getOrders`, a start time also bypasses sharing here, so the shared answer needs
      // no filter.
      if ([limit, offset, startTime, endTime].some((one) => one !== undefined)) {
        return provider.getFunding(params, { forceRefresh });
      }
      const accountId = params.accountId ?? (await provider.getCurrentAccountId());
      const records = await coalescePerpsRestRequest(
        keyOf(context, 'getFunding', [accountId]),
        () => provider.getFunding({ ...params, accountId }, { forceRefresh }),
        { forceRefresh },
      );
      // A copy, so that a caller who sorts or changes the list does not alter it for the others.
      return [...records];
    });
  }

  /**
   * Logs a failure together with the request's params and rethrows it to `#trace`, which ends the
   * trace as failed. It leaves `lastError` in the state alone.
   */
  #readHistory<Answer>(
    traceName: keyof typeof PerpsTraceNames,
    params: object,
    context: PerpsServiceContext,
    read: () => Promise<Answer>,
  ): Promise<Answer> {
    return this.#trace(traceName, context, {}, async () => {
      try {
        return await read();
      } catch (error) {
        this.#report(error, context, { params });
        throw error;
      }
    });
  }

  async getOpenOrders({ provider, params, context }: Request<PerpsAccountReadParams>): Promise<PerpsOrder[]> {
    const { performance, tracer } = this.#infrastructure;
    const start = performance.now();
    const orders = await this.#readHistory('OrdersFetch', params ?? {}, context, () => provider.getOpenOrders(params));
    // Reached only on success, so failed reads do not distort the measurement.
    const elapsed = performance.now() - start;
    tracer.setMeasurement(PerpsMeasurementName.PerpsGetOpenOrdersOperation, elapsed, 'millisecond');
    return orders;
  }

  getAccountState({
    provider,
    params,
    context,
  }: Request<PerpsAccountReadParams & { source?: string }>): Promise<PerpsAccountState> {
    return this.#trace('GetAccountState', context, { source: params?.source ?? 'unknown' }, async () => {
      try {
        // The type is widened because a provider may answer with nothing. That case is logged
        // right here, since the catch below only stores the message and rethrows.
        const accountState: PerpsAccountState | null | undefined = await provider.getAccountState(params);
        if (!accountState) {
          const error = new Error('Failed to get account state: received null/undefined response');
          this.#report(error, context, { operation: 'nullAccountStateCheck' });
          throw error;
        }
        // Account, time and cleared error go into one update, so that no observer sees the new
        // account next to an old error.
        context.stateManager?.update((state) => {
          state.accountState = accountState;
          state.lastUpdateTimestamp = Date.now();
          state.lastError = null;
        });
        return accountState;
      } catch (error) {
        noteOutcome(context, messageOf(error, 'Account state fetch failed'));
        throw error;
      }
    });
  }

  getHistoricalPortfolio({
    provider,
    params,
    context,
  }: Request<{ accountId?: string }>): Promise<PerpsHistoricalPortfolio> {
    return this.#trace('GetHistoricalPortfolio', context, {}, async () => {
      try {
        // Thrown inside the try, so a provider without this optional method is logged and noted
        // like any other failure.
        if (!provider.getHistoricalPortfolio) throw new Error('Historical portfolio not supported by provider');
        return await provider.getHistoricalPortfolio(params);
      } catch (error) {
        this.#report(error, context, { params });
        noteOutcome(context, messageOf(error, 'Failed to get historical portfolio'));
        throw error;
      }
    });
  }

  getAvailableDexs({ provider, params }: { provider: PerpsProvider; params?: unknown }): Promise<string[]> {
    return this.#passOn('getAvailableDexs', { params }, async () => {
      // The check sits inside the callback so that `#passOn` logs it and the caller gets a
      // rejected promise instead of a synchronous throw.
      if (!provider.getAvailableDexs) throw new Error('Provider does not support HIP-3 DEXs');
      return provider.getAvailableDexs(params);
    });
  }

  fetchHistoricalCandles({
    provider,
    context,
    limit = 100,
    ...request
  }: PerpsCandleRequest & { provider: PerpsProvider; context: PerpsServiceContext }): Promise<PerpsCandleData> {
    const { symbol, interval, endTime } = request;
    return this.#trace('FetchHistoricalCandles', context, { symbol, interval }, async () => {
      try {
        if (!provider.fetchHistoricalCandles) throw new Error('Historical candles not supported by provider');
        return await provider.fetchHistoricalCandles({ ...request, limit });
      } catch (error) {
        // An aborted request needs no report: the user has left the chart.
        if (!isAbortError(error)) {
          this.#report(error, context, { symbol, interval, limit, endTime });
          noteOutcome(context, messageOf(error, 'Failed to fetch historical candles'));
        }
        // An abort is rethrown as well, and `#trace` still ends its trace as failed.
        throw error;
      }
    });
  }

  getMaxLeverage({ provider, asset }: { provider: PerpsProvider; asset: string }) {
    return this.#passOn('getMaxLeverage', { asset }, () => provider.getMaxLeverage(asset));
  }

  /**
   * These fields are set before the constructor body assigns `#infrastructure`. That works because
   * `#passTo` only builds a function here, which reads the logger when a call fails.
   */
  readonly calculateLiquidationPrice = this.#passTo('calculateLiquidationPrice');
  readonly calculateMaintenanceMargin = this.#passTo('calculateMaintenanceMargin');
  readonly calculateFees = this.#passTo('calculateFees');
  readonly validateOrder = this.#passTo('validateOrder');
  readonly validateClosePosition = this.#passTo('validateClosePosition');

  getWithdrawalRoutes({ provider }: { provider: PerpsProvider }): PerpsAssetRoute[] {
    return provider.getWithdrawalRoutes();
  }

  async getMarkets({
    provider,
    params,
    isMarketAllowed,
  }: Request<PerpsMarketReadParams> & { isMarketAllowed?: (symbol: string) => boolean }): Promise<PerpsMarketInfo[]> {
    const markets = await this.#passOn('getMarkets', { params }, () => provider.getMarkets(params));
    // `skipFilters` takes precedence and also returns markets that `isMarketAllowed` would refuse.
    return params?.skipFilters || !isMarketAllowed ? markets : markets.filter(({ name }) => isMarketAllowed(name));
  }

  /**
   * All markets with prices from one source, since prices of different times cannot be compared. Uses the terminal when
   * it covers every offered DEX, else the exchange. If the exchange fails, the terminal's markets are returned.
   */
  async getMarketDataWithPrices({
    provider,
    params,
    context,
    isMarketAllowed = () => true,
  }: Request<PerpsMarketReadParams> & { isMarketAllowed?: (symbol: string) => boolean }): Promise<PerpsMarketData[]> {
    // Decides which source goes first. If true, the snapshot is read and the provider is asked
    // only when that yields nothing. If false, the provider goes first and the snapshot is the
    // reserve.
    const isWhole = context.globalSnapshot?.isWhole ?? false;
    const whole = isWhole && (await this.#readSnapshot(context));
    // Once a snapshot is accepted it is final: if none of the requested symbols is in it, the
    // answer is an empty list and the provider is not asked.
    if (whole) return select(whole, params);
    try {
      const rows = await this.#passOn('getMarketDataWithPrices', { params }, () =>
        provider.getMarketDataWithPrices(params),
      );
      // The provider filters with the market lists it was built with, which may be outdated.
      return await this.#enrich(rows.filter(({ symbol }) => isMarketAllowed(symbol)));
    } catch (error) {
      // A whole snapshot was already tried above, so it is not requested a second time and the
      // provider's error is thrown.
      const partial = !isWhole && (await this.#readSnapshot(context));
      if (partial) return select(partial, params);
      throw error;
    }
  }

  /**
   * Gives undefined whenever the snapshot cannot be used: none configured, no such service, a
   * failed request, an outdated answer or no allowed market. The caller can then turn to its other
   * source without handling errors.
   */
  async #readSnapshot({ globalSnapshot }: PerpsServiceContext): Promise<PerpsMarketData[] | undefined> {
    const { terminalMarketService, debugLogger } = this.#infrastructure;
    if (!globalSnapshot || !terminalMarketService?.fetchGlobalSnapshot) return undefined;
    try {
      const rows = await terminalMarketService.fetchGlobalSnapshot(globalSnapshot.request);
      const allowed = rows.filter(({ symbol }) => globalSnapshot.isMarketAllowed(symbol));
      // `isCurrent` is asked after the await, because the snapshot's context may have changed
      // while the request was running. An empty list counts as no snapshot, otherwise it would
      // hide the markets of the provider.
      return globalSnapshot.isCurrent() && allowed.length > 0 ? allowed : undefined;
    } catch (error) {
      debugLogger.log('MarketDataService: No global snapshot', { error: ensureError(error).message });
      return undefined;
    }
  }

  /** Adds names, categories and listing times, which the exchange does not have. */
  async #enrich(rows: PerpsMarketData[]): Promise<PerpsMarketData[]> {
    const { terminalMarketService, debugLogger } = this.#infrastructure;
    const fetchMetadata = terminalMarketService?.fetchMetadata;
    if (!fetchMetadata || rows.length === 0) return rows;
    try {
      // The key names neither provider nor network, so all contexts share one answer for the
      // length of the cache time.
      const metadata = await coalescePerpsRestRequest('terminal|metadata', () => fetchMetadata(), {
        ttlMs: PERFORMANCE_CONFIG.MarketDataCacheDurationMs,
      });
      return rows.map((row) => {
        // For a symbol without metadata this is undefined, and spreading it adds nothing.
        // Otherwise the metadata overwrites fields of the same name in the row.
        const known = metadata.get(row.symbol);
        // A market with a category is listed there and no longer under new markets.
        return { ...row, ...known, ...(known?.marketType && { isNewMarket: false }) };
      });
    } catch (error) {
      debugLogger.log('MarketDataService: No market metadata', { error: ensureError(error).message });
      // The prices are usable without metadata, so the failure must not reach
      // `getMarketDataWithPrices`, whose catch would treat it as a failure of the exchange.
      return rows;
    }
  }

  /** A method that calls the provider's method of this name and reports its failures. */
  #passTo<Name extends PassedOn>(name: Name) {
    // The provider is passed on each call and not bound here, so one field serves whichever
    // provider is active. The cast is needed because TypeScript cannot match a method picked by a
    // generic name with its own params.
    return ({ provider, params }: { provider: PerpsProvider; params: ParamsOf<Name> }): Promise<AnswerOf<Name>> =>
      this.#passOn(name, { params }, () =>
        (provider[name] as (params: ParamsOf<Name>) => Promise<AnswerOf<Name>>)(params),
      );
  }

  async #passOn<Answer>(method: string, data: Record<string, unknown>, call: () => Promise<Answer>): Promise<Answer> {
    try {
      // The await matters: returning the bare promise would let a rejection pass by this catch
      // without a log entry.
      return await call();
    } catch (error) {
      const name = `MarketDataService.${method}`;
      const tags = { feature: PERPS_CONSTANTS.FeatureName };
      this.#infrastructure.logger.error(ensureError(error, name), { tags, context: { name, data } });
      throw error;
    }
  }

  async #trace<Answer>(
    traceName: keyof typeof PerpsTraceNames,
    { tracingContext }: PerpsServiceContext,
    tags: Record<string, string>,
    run: () => Promise<Answer>,
  ): Promise<Answer> {
    const { tracer } = this.#infrastructure;
    const { provider, isTestnet } = tracingContext;
    // A new id for each call pairs the start with its end, so parallel reads of the same name are
    // not mixed up.
    const trace = { name: PerpsTraceNames[traceName], id: generatePerpsId('trace') };
    tracer.trace({
      ...trace,
      op: PerpsTraceOperations.Operation,
      tags: { provider, isTestnet: String(isTestnet), ...tags },
    });
    try {
      const answer = await run();
      tracer.endTrace({ ...trace, data: { success: true } });
      return answer;
    } catch (error) {
      tracer.endTrace({ ...trace, data: { success: false, error: messageOf(error, 'Unknown error') } });
      throw error;
    }
  }

  /**
   * Takes the names from the context's `errorContext`, so the log shows the controller method that
   * was called and not the helper that failed.
   */
  #report(error: unknown, { errorContext, tracingContext }: PerpsServiceContext, data: Record<string, unknown>): void {
    const { controller, method } = errorContext;
    const { provider, isTestnet } = tracingContext;
    this.#infrastructure.logger.error(ensureError(error, `MarketDataService.${method}`), {
      tags: { feature: PERPS_CONSTANTS.FeatureName, provider, network: isTestnet ? 'testnet' : 'mainnet' },
      context: { name: controller, data: { method, ...data } },
    });
  }
}

/**
 * Something thrown that is not an Error, such as a string, gives the fallback text. An Error with
 * an empty message gives that empty message.
 */
const messageOf = (error: unknown, otherwise: string): string => (error instanceof Error ? error.message : otherwise);

/**
 * Null clears the error of an earlier read, since all reads share this one field. The time is also
 * set on failure, so it marks the last noted outcome and not the last good data. Without a state
 * manager nothing is stored.
 */
function noteOutcome({ stateManager }: PerpsServiceContext, lastError: string | null): void {
  stateManager?.update((state) => {
    state.lastError = lastError;
    state.lastUpdateTimestamp = Date.now();
  });
}

/**
 * Builds keys such as `name|testnet|getOrders|account`. Provider and network are included so that
 * an answer from one is never given for another. Whatever else changes the shared answer has to be
 * in `parts`.
 */
function keyOf({ tracingContext }: PerpsServiceContext, operation: string, parts: readonly string[]): string {
  const { provider, isTestnet } = tracingContext;
  return [provider, isTestnet ? 'testnet' : 'mainnet', operation, ...parts].join('|');
}

/** Always returns a new list, since the cached answer is shared. */
function since<Item extends { timestamp: number }>(items: readonly Item[], startTime = 0): Item[] {
  // The start is inclusive: with 100, an item at 100 stays and one at 99 goes.
  return items.filter(({ timestamp }) => timestamp >= startTime);
}

function select(rows: PerpsMarketData[], { symbols }: PerpsMarketReadParams = {}): PerpsMarketData[] {
  // A missing list selects all rows, but an empty one is truthy and selects none.
  return symbols ? rows.filter(({ symbol }) => symbols.includes(symbol)) : rows;
}
