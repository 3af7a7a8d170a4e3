/*
 * Delivers candles to charts by combining a cache, live feeds and history requests, each keyed by
 * symbol and interval. A subscriber gets fresh cached candles at once, and a delayed attempt opens
 * the feed that all subscribers of the same chart share. Live data and fetched history are merged
 * into the cache and passed on through one path, which applies pausing and throttling. Feeds and
 * requests remember the market scope they started in, so answers that arrive after it changed are
 * dropped. Ending feeds leaves subscribers registered, so opening them again takes a separate
 * resubscribe step.
 */
import {
  CANDLE_PERIOD_MS,
  type CandlePeriod,
  calculateCandleCount,
  ensureError,
  isAbortError,
  PERFORMANCE_CONFIG,
  PERPS_CONSTANTS,
  type PerpsCandleData,
  TimeDuration,
} from '@nembra/perps-controller';
import { AppLogger, DevLogger } from '~/util/logger';
import { getMarketScope } from './scopes';
import type { StreamPorts } from './types';

type Timer = ReturnType<typeof setTimeout>;
type Chart = { symbol: string; interval: CandlePeriod };

export type CandleSubscription = Chart & {
  callback(data: PerpsCandleData): void;
  throttleMs?: number;
  /** Called when live candles end until the next subscription. */
  onError?(error: Error): void;
  /** The length of history to load. */
  duration?: TimeDuration;
};

type Subscriber = Pick<CandleSubscription, 'callback' | 'throttleMs' | 'onError'> & {
  cacheKey: string;
  hasReceivedFirstUpdate: boolean;
  pendingUpdate?: PerpsCandleData;
  timer?: Timer;
};

/** Candles for any number of charts. A feed stays open briefly after its last subscriber. */
export class CandleStreamChannel {
  static readonly MAX_CONNECT_RETRIES = 60;
  static readonly MAX_CACHED_CANDLES = 1_500;

  readonly #ports: StreamPorts;
  /**
   * Entries outlive their feed, so a chart that is opened again can start from them; only
   * clearCache removes them.
   */
  readonly #cache = new Map<string, { data: PerpsCandleData; receivedAt: number }>();
  readonly #subscribers = new Set<Subscriber>();
  /**
   * Maps each chart to the function that ends its feed. The entry is added before the controller
   * is called, so its presence means "open or opening".
   */
  readonly #feeds = new Map<string, () => void>();
  readonly #deferConnectTimers = new Map<string, Timer>();
  readonly #pendingTeardownTimers = new Map<string, Timer>();
  readonly #connectRetryCounts = new Map<string, number>();
  readonly #prewarmRequests = new Set<string>();
  /**
   * Increased by clearCache, so that history requested before the clearing cannot refill the
   * cache.
   */
  #prewarmGeneration = 0;
  #isPaused = false;

  constructor({ ports }: { ports: StreamPorts }) {
    this.#ports = ports;
  }

  /** Whether cached candles can be shown unchanged: their feed is open, or they are only seconds old. */
  #isCacheFresh(cacheKey: string): boolean {
    const cached = this.#cache.get(cacheKey);
    const last = cached?.data.candles.at(-1);
    if (!cached || !last) return false;
    // A negative age means that the device clock was set back; such candles count as stale.
    const age = Date.now() - cached.receivedAt;
    return this.#feeds.has(cacheKey) || (age >= 0 && age <= FRESH_MS);
  }

  static mergeCandleData(existing: PerpsCandleData | undefined, incoming: PerpsCandleData): PerpsCandleData {
    const { symbol, interval } = incoming;
    if (!existing?.candles.length || existing.symbol !== symbol || existing.interval !== interval) return incoming;
    const [first] = incoming.candles;
    // With a period of 60,000 ms and a last known candle at 600,000, the limit is 690,000:
    // incoming data starting at 660,000 is merged, data starting at 720,000 replaces the old
    // candles.
    const lastKnown = existing.candles.at(-1)?.time ?? 0;
    // Old and new candles with a gap between them cannot be merged.
    if (first && first.time > lastKnown + CANDLE_PERIOD_MS[interval as CandlePeriod] * 1.5) return incoming;
    // For equal times the later entry wins, so an incoming candle replaces the known one, as
    // needed for a candle that is still changing.
    const byTime = new Map([...existing.candles, ...incoming.candles].map((candle) => [candle.time, candle]));
    const candles = [...byTime.values()].sort((one, other) => one.time - other.time);
    return { symbol, interval, candles: candles.slice(-CandleStreamChannel.MAX_CACHED_CANDLES) };
  }

  subscribe({ symbol, interval, duration, ...params }: CandleSubscription): () => void {
    const cacheKey = getCacheKey(symbol, interval);
    const subscriber: Subscriber = { ...params, cacheKey, hasReceivedFirstUpdate: false };
    // Must come first: both delivering cached data and scheduling a connection check that the
    // subscriber is registered.
    this.#subscribers.add(subscriber);
    if (this.cancelPendingTeardown(cacheKey)) {
      DevLogger.log('CandleStreamChannel: Cancelled pending teardown (resubscribe within window)', { cacheKey });
    }
    const cached = this.#cache.get(cacheKey);
    // This delivery is synchronous, so the callback can run before the caller has received its
    // unsubscribe function.
    if (cached && this.#isCacheFresh(cacheKey)) {
      subscriber.hasReceivedFirstUpdate = true;
      this.#call(subscriber, cached.data);
    } else if (cached) {
      // Stale candles are held back. The refreshed history reaches this subscriber through the
      // normal notification path, and the catch keeps an aborted request from becoming an
      // unhandled rejection.
      this.prewarmCandles(symbol, interval, duration).catch((error: unknown) => {
        const { message } = ensureError(error);
        DevLogger.log('CandleStreamChannel: Failed to refresh stale cache', { symbol, interval, message });
      });
    }
    this.connect(symbol, interval, cacheKey);
    return () => this.#unsubscribe(subscriber);
  }

  #unsubscribe(subscriber: Subscriber): void {
    // A second call of the same unsubscribe function ends here, so it cannot start another
    // teardown timer.
    if (!this.#subscribers.delete(subscriber)) return;
    clearTimeout(subscriber.timer);
    const { cacheKey } = subscriber;
    if (this.#hasSubscriber(cacheKey)) return;
    this.cancelPendingTeardown(cacheKey);
    const timer = setTimeout(() => {
      this.#pendingTeardownTimers.delete(cacheKey);
      if (this.#hasSubscriber(cacheKey)) return;
      const message = 'Disconnecting WebSocket (deferred teardown elapsed, no subscribers)';
      DevLogger.log(`CandleStreamChannel: ${message}`, { cacheKey });
      this.disconnect(cacheKey);
    }, PERFORMANCE_CONFIG.CandleTeardownDelayMs);
    this.#pendingTeardownTimers.set(cacheKey, timer);
  }

  get hasSubscribers(): boolean {
    return this.#subscribers.size > 0;
  }

  #hasSubscriber(cacheKey: string): boolean {
    return [...this.#subscribers].some((subscriber) => subscriber.cacheKey === cacheKey);
  }

  /** Returns whether a teardown was pending. */
  cancelPendingTeardown(cacheKey: string): boolean {
    clearTimeout(this.#pendingTeardownTimers.get(cacheKey));
    return this.#pendingTeardownTimers.delete(cacheKey);
  }

  /** Subscribes after a delay, since users quickly switch between candle periods. */
  connect(symbol: string, interval: CandlePeriod, cacheKey: string): void {
    if (this.#feeds.has(cacheKey)) return;
    const isReinitializing = this.#ports.getController()?.isCurrentlyReinitializing();
    const whenReady = this.#isInitialized()
      ? PERFORMANCE_CONFIG.CandleConnectDebounceMs
      : PERFORMANCE_CONFIG.NavigationParamsDelayMs;
    // Reinitialization takes precedence, even if the connection still reports itself as
    // initialized.
    const delayMs = isReinitializing ? PERPS_CONSTANTS.ReconnectionCleanupDelayMs : whenReady;
    this.deferConnect(symbol, interval, cacheKey, delayMs);
  }

  #isInitialized(): boolean {
    return this.#ports.connection.getConnectionState().isInitialized;
  }

  deferConnect(symbol: string, interval: CandlePeriod, cacheKey: string, delayMs: number): void {
    // Every scheduled attempt counts, including the first. If the connection never gets ready, 60
    // timers run and the 61st call gives up. Giving up deletes the count, so a later subscription
    // starts from zero.
    const retries = this.#connectRetryCounts.get(cacheKey) ?? 0;
    const limit = CandleStreamChannel.MAX_CONNECT_RETRIES;
    if (!this.#hasSubscriber(cacheKey) || retries >= limit) {
      if (retries >= limit) {
        DevLogger.log(`CandleStreamChannel: Max connect retries exceeded (${limit}), giving up`, { cacheKey });
      }
      this.#connectRetryCounts.delete(cacheKey);
      return;
    }
    this.#connectRetryCounts.set(cacheKey, retries + 1);
    // At most one attempt is pending per chart; a new call restarts the wait.
    clearTimeout(this.#deferConnectTimers.get(cacheKey));
    const timer = setTimeout(() => {
      this.#deferConnectTimers.delete(cacheKey);
      this.connectNow(symbol, interval, cacheKey);
    }, delayMs);
    this.#deferConnectTimers.set(cacheKey, timer);
  }

  connectNow(symbol: string, interval: CandlePeriod, cacheKey: string): void {
    if (this.#feeds.has(cacheKey)) return;
    const controller = this.#ports.getController();
    // Readiness is tested again because it may have changed during the delay. Going back through
    // deferConnect also stops the retries once the chart has no subscribers.
    if (!controller || !this.#isInitialized() || controller.isCurrentlyReinitializing()) {
      this.deferConnect(symbol, interval, cacheKey, PERPS_CONSTANTS.ConnectRetryDelayMs);
      return;
    }
    this.#connectRetryCounts.delete(cacheKey);
    const scope = getMarketScope(this.#ports);
    let hasEnded = false;
    let end: (() => void) | undefined;
    // The feed may be ended while subscribeToCandles is still running, when there is no function
    // to call yet. The flag records this, and the check after the call then ends the feed.
    const leave = () => {
      hasEnded = true;
      end?.();
    };
    const isCurrent = () => !hasEnded && scope === getMarketScope(this.#ports);
    this.#feeds.set(cacheKey, leave);
    // An existing cache entry reduces the requested history from a week to a day, since the
    // callback merges the answer into what is cached.
    end = controller.subscribeToCandles({
      symbol,
      interval,
      duration: this.#cache.has(cacheKey) ? TimeDuration.OneDay : TimeDuration.OneWeek,
      callback: (data) => {
        if (isCurrent()) this.#accept(cacheKey, CandleStreamChannel.mergeCandleData(this.#getCached(cacheKey), data));
      },
      onError: (error) => {
        if (!isCurrent()) return;
        const { message } = error;
        const details = { symbol, interval, cacheKey, message };
        DevLogger.log('CandleStreamChannel: Subscription initialization failed', details);
        // By now the chart may have a newer feed under the same key, which must not be removed.
        if (this.#feeds.get(cacheKey) === leave) this.#feeds.delete(cacheKey);
        for (const subscriber of [...this.#subscribers]) {
          if (subscriber.cacheKey === cacheKey) this.#guard(() => subscriber.onError?.(error));
        }
      },
    });
    if (hasEnded) end();
    DevLogger.log('CandleStreamChannel: WebSocket subscription established', { symbol, interval, cacheKey });
  }

  #getCached(cacheKey: string): PerpsCandleData | undefined {
    return this.#cache.get(cacheKey)?.data;
  }

  #accept(cacheKey: string, data: PerpsCandleData): void {
    // The cache is written before anyone is notified, so it stays up to date during a pause too.
    this.#cache.set(cacheKey, { data, receivedAt: Date.now() });
    this.#notifySubscribers(cacheKey, data);
  }

  /** Updates the candle history. Rejects only when it was aborted. */
  async prewarmCandles(symbol: string, interval: CandlePeriod, duration = TimeDuration.OneWeek): Promise<void> {
    const cacheKey = getCacheKey(symbol, interval);
    const generation = this.#prewarmGeneration;
    const scope = getMarketScope(this.#ports);
    const request = `${generation}:${cacheKey}`;
    if (this.#isCacheFresh(cacheKey) || this.#prewarmRequests.has(request)) return;
    this.#prewarmRequests.add(request);
    const startedAt = Date.now();
    try {
      // Keeps the count between 50 and 500: 24 becomes 50, and 2,000 becomes 500.
      const limit = Math.min(Math.max(calculateCandleCount(duration, interval), 50), 500);
      const history = await this.#ports
        .getController()
        ?.fetchHistoricalCandles({ symbol, interval, limit, endTime: startedAt });
      const isCurrent = generation === this.#prewarmGeneration && scope === getMarketScope(this.#ports);
      if (!isCurrent || !history?.candles.length) return;
      const cached = this.#cache.get(cacheKey);
      const { mergeCandleData } = CandleStreamChannel;
      // Live candles received during the request are newer than its answer.
      const isNewer = cached && cached.receivedAt >= startedAt;
      // The second argument wins for equal times. If the request started at 1,000 and live data
      // came at 1,200, the live candles override the history; if the cache dates from 900, the
      // history overrides it.
      this.#accept(cacheKey, isNewer ? mergeCandleData(history, cached.data) : mergeCandleData(cached?.data, history));
    } catch (error) {
      if (isAbortError(error)) throw error;
      const { message } = ensureError(error);
      DevLogger.log('CandleStreamChannel: Failed to prewarm candles', { symbol, interval, message });
    } finally {
      // The key contains the generation, so a request from before a clearing cannot remove the
      // entry of a newer one.
      this.#prewarmRequests.delete(request);
    }
  }

  #notifySubscribers(cacheKey: string, data: PerpsCandleData): void {
    // Updates during a pause are not queued: after resuming, subscribers wait for the next one.
    if (this.#isPaused) return;
    for (const subscriber of [...this.#subscribers]) {
      if (subscriber.cacheKey !== cacheKey) continue;
      if (!subscriber.hasReceivedFirstUpdate || !subscriber.throttleMs) {
        subscriber.hasReceivedFirstUpdate = true;
        this.#call(subscriber, data);
        continue;
      }
      // Only the latest update is kept. With a throttle of 1,000 ms, updates at 200 and 700 lead
      // to one call at 1,200 with the data from 700.
      subscriber.pendingUpdate = data;
      subscriber.timer ??= setTimeout(() => {
        const { pendingUpdate } = subscriber;
        dropPending(subscriber);
        if (pendingUpdate) this.#call(subscriber, pendingUpdate);
      }, subscriber.throttleMs);
    }
  }

  #call(subscriber: Subscriber, data: PerpsCandleData): void {
    // An earlier callback in the same round may have unsubscribed this one, which must then not be
    // called.
    if (this.#subscribers.has(subscriber)) this.#guard(() => subscriber.callback(data));
  }

  /**
   * Errors are reported here, so one failing chart does not keep the others from their data.
   */
  #guard(run: () => void): void {
    try {
      run();
    } catch (error) {
      const name = 'CandleStreamChannel.callback';
      AppLogger.error(ensureError(error, name), {
        tags: { feature: PERPS_CONSTANTS.FeatureName },
        context: { name, data: {} },
      });
    }
  }

  pause(): void {
    this.#isPaused = true;
  }

  resume(): void {
    this.#isPaused = false;
  }

  /** Ends the feed of one chart, or all feeds. */
  disconnect(cacheKey?: string): void {
    if (cacheKey === undefined) this.disconnectAll();
    else this.#disconnectOne(cacheKey);
  }

  #disconnectOne(cacheKey: string): void {
    clearTimeout(this.#deferConnectTimers.get(cacheKey));
    this.#deferConnectTimers.delete(cacheKey);
    this.cancelPendingTeardown(cacheKey);
    this.#connectRetryCounts.delete(cacheKey);
    const end = this.#feeds.get(cacheKey);
    this.#feeds.delete(cacheKey);
    end?.();
  }

  disconnectAll(): void {
    this.#prewarmRequests.clear();
    for (const subscriber of this.#subscribers) dropPending(subscriber);
    // The keys are copied into a set before the loop, because each disconnect deletes from these
    // maps and a chart can be in several of them.
    const keys = [this.#feeds, this.#deferConnectTimers, this.#pendingTeardownTimers, this.#connectRetryCounts];
    for (const cacheKey of new Set(keys.flatMap((map) => [...map.keys()]))) this.disconnect(cacheKey);
  }

  /** Clears all candles and notifies the subscribers with an empty list, which clears their charts. */
  clearCache(): void {
    this.#prewarmGeneration++;
    this.disconnectAll();
    this.#cache.clear();
    for (const subscriber of [...this.#subscribers]) {
      const { symbol, interval } = splitCacheKey(subscriber.cacheKey) ?? {};
      // Calls subscribers directly, so neither a pause nor throttling delays the clearing. Feeds
      // stay closed until something connects again.
      if (symbol && interval) this.#call(subscriber, { symbol, interval, candles: [] });
    }
  }

  reconnect(): void {
    this.disconnectAll();
    this.resubscribe();
  }

  resubscribe(): void {
    // Several subscribers can share a chart, which needs only one connection.
    const cacheKeys = new Set([...this.#subscribers].map(({ cacheKey }) => cacheKey));
    for (const cacheKey of cacheKeys) {
      const chart = splitCacheKey(cacheKey);
      if (chart) this.connect(chart.symbol, chart.interval, cacheKey);
    }
  }
}

/** How long cached candles without a feed are shown without reloading. */
const FRESH_MS = 5_000;

const getCacheKey = (symbol: string, interval: CandlePeriod): string => `${symbol}-${interval}`;

/** The last "-" separates the interval, as a symbol may contain one too. */
function splitCacheKey(cacheKey: string): Chart | undefined {
  const dash = cacheKey.lastIndexOf('-');
  const interval = cacheKey.slice(dash + 1) as CandlePeriod;
  // "A-B-1h" gives the symbol "A-B" and the interval "1h". A key without a dash, with an empty
  // symbol or with an unknown interval gives undefined.
  return dash > 0 && interval in CANDLE_PERIOD_MS ? { symbol: cacheKey.slice(0, dash), interval } : undefined;
}

function dropPending(subscriber: Subscriber): void {
  clearTimeout(subscriber.timer);
  // Must be reset, as a new timer is only started while this is undefined; a leftover id would
  // block all later throttled updates.
  subscriber.timer = undefined;
  subscriber.pendingUpdate = undefined;
}
