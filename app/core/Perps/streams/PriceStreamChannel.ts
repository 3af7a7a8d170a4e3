import { ensureError, PERFORMANCE_CONFIG, PERPS_CONSTANTS, type PerpsPriceUpdate } from '@nembra/perps-controller';
import { steadyClock } from '~/platform/steady-clock';
import { AppLogger, DevLogger } from '~/util/logger';
import { endTrace, TraceName, TraceOperation, trace } from '~/util/trace';
import { buildPerpsCufStartTags } from '../traces/cufTags';
import { settlePerpsForegroundOnSpan } from '../traces/foregroundSpan';
import { pickSymbols } from './pickSymbols';
import { StreamChannel } from './StreamChannel';
import { getMarketScope } from './scopes';
import type { PriceMap, PriceUpdate, StreamSubscription } from './types';

const NO_PRICES: PriceMap = Object.freeze({});
const SHOWN = [
  'price',
  'percentChange24h',
  'markPrice',
  'funding',
  'bestBid',
  'bestAsk',
  'spread',
  'openInterest',
  'volume24h',
  'isTradable',
] as const satisfies readonly (keyof PriceUpdate)[];

/** Prices of the subscribed markets, or of all markets after `prewarm`. */
export class PriceStreamChannel extends StreamChannel<PriceMap> {
  protected readonly name = 'PriceStreamChannel';
  /** All symbols ever subscribed to. */
  readonly symbols = new Set<string>();
  readonly #priceCache = new Map<string, PriceUpdate>();
  #prices: PriceMap | undefined;
  #cacheScope: string | undefined;
  #firstData: { id: string; startedAt: number } | undefined;
  /** The symbols of the feed for all markets. Undefined while there is none. */
  #prewarmSymbols: ReadonlySet<string> | undefined;
  #endPrewarm: (() => void) | undefined;
  #prewarmCycleId = 0;

  /** Calls `callback` with all of these markets whenever one changes. */
  subscribeToSymbols({
    symbols,
    callback,
    throttleMs,
  }: StreamSubscription<PriceMap> & { symbols: readonly string[] }): () => void {
    const isNew = symbols.some((symbol) => !this.symbols.has(symbol));
    for (const symbol of symbols) this.symbols.add(symbol);
    if (this.#prewarmSymbols && symbols.some((symbol) => !this.#prewarmSymbols?.has(symbol))) this.#widenPrewarm();
    else if (isNew && this.isOpen) this.#reopen();
    // Reads all prices at delivery: the throttle only passes on the last update, which may not contain every changed
    // market.
    return this.subscribe({ symbols, throttleMs, callback: () => callback(pickSymbols(this.#getPrices(), symbols)) });
  }

  connect(): void {
    if (this.isOpen || !this.ensureReady() || this.#prewarmSymbols) return;
    const symbols = [...this.symbols];
    DevLogger.log('PriceStreamChannel: allSymbols len=', symbols.length, symbols);
    if (symbols.length === 0) return;
    this.#startFirstDataTrace();
    this.open(() => this.#follow(symbols));
  }

  /** Opens the new feed before ending the old one, so that prices keep updating. */
  #reopen(): void {
    const end = this.wsSubscription;
    this.wsSubscription = undefined;
    this.connect();
    end?.();
  }

  #follow(symbols: string[]): () => void {
    const controller = this.ports.getController();
    const scope = getMarketScope(this.ports);
    const callback = (updates: PerpsPriceUpdate[]) => {
      if (scope !== getMarketScope(this.ports)) return;
      if (scope !== this.#cacheScope) this.#forgetPrices();
      this.#cacheScope = scope;
      this.#endFirstDataTrace();
      this.#prices = undefined;
      const batch: Record<string, PriceUpdate> = {};
      for (const update of updates) {
        const price = this.toPriceUpdate(update);
        const known = this.#priceCache.get(price.symbol);
        this.#priceCache.set(price.symbol, price);
        // The exchange sends all markets together, though most have not changed.
        if (!known || SHOWN.some((figure) => known[figure] !== price[figure])) batch[price.symbol] = price;
      }
      this.notifySubscribersForSymbols(batch, Object.keys(batch));
      settlePerpsForegroundOnSpan(TraceName.PerpsWebSocketFirstPrice);
    };
    return controller?.subscribeToPrices({ symbols, callback }) ?? (() => {});
  }

  toPriceUpdate = (update: PerpsPriceUpdate): PriceUpdate => ({
    ...update,
    timestamp: Date.now(),
    isTradable: update.isTradable ?? true,
  });

  /**
   * Opens one feed for all markets, which also serves subscribers of single ones. Resolves with a function that ends
   * it. A newer call replaces an older one.
   */
  async prewarm(): Promise<() => void> {
    const cycle = ++this.#prewarmCycleId;
    const cleanup = () => {
      if (cycle === this.#prewarmCycleId) this.cleanupPrewarm();
    };
    await this.#fillPrewarm(cycle);
    return cleanup;
  }

  async #fillPrewarm(cycle: number): Promise<void> {
    const markets = (await this.ports.getController()?.getMarkets()) ?? [];
    if (cycle === this.#prewarmCycleId) this.#openPrewarm(markets.map(({ name }) => name));
  }

  #openPrewarm(symbols: string[]): void {
    const ends = [this.#endPrewarm, this.wsSubscription];
    this.wsSubscription = undefined;
    const all = new Set([...symbols, ...this.symbols]);
    this.#prewarmSymbols = all;
    this.#endPrewarm = this.#follow([...all]);
    for (const end of ends) end?.();
  }

  /** Reopens the feed for a market that was not listed at first. */
  #widenPrewarm(): void {
    this.#openPrewarm([...(this.#prewarmSymbols ?? [])]);
  }

  cleanupPrewarm(): void {
    this.#prewarmCycleId++;
    this.#endPrewarmFeed();
  }

  #endPrewarmFeed(): void {
    this.endOpenFirstDataTrace();
    const end = this.#endPrewarm;
    this.#endPrewarm = undefined;
    this.#prewarmSymbols = undefined;
    end?.();
  }

  override reconnect(): void {
    const wasPrewarmed = this.#prewarmSymbols !== undefined;
    if (wasPrewarmed) this.#endPrewarmFeed();
    super.reconnect();
    if (!wasPrewarmed) return;
    // The caller of `prewarm` can still end the feed, as its cycle id stays the same.
    this.#fillPrewarm(this.#prewarmCycleId).catch((error: unknown) => {
      const name = 'PriceStreamChannel.reconnect';
      AppLogger.error(ensureError(error, name), {
        tags: { feature: PERPS_CONSTANTS.FeatureName },
        context: { name, data: {} },
      });
    });
  }

  override clearCache(): void {
    this.#forgetPrices();
    this.cleanupPrewarm();
    super.clearCache();
  }

  #forgetPrices(): void {
    this.#priceCache.clear();
    this.#prices = undefined;
  }

  protected emptyCache(): void {
    this.#forgetPrices();
  }

  /** Built once per change, since a scrolling list subscribes many rows. */
  #getPrices(): PriceMap {
    if (this.#cacheScope !== getMarketScope(this.ports)) return NO_PRICES;
    this.#prices ??= Object.fromEntries(this.#priceCache);
    return this.#prices;
  }

  protected getCachedData(): PriceMap | null {
    return this.#priceCache.size > 0 && this.#cacheScope === getMarketScope(this.ports) ? this.#getPrices() : null;
  }

  getSnapshot(): PriceMap | null {
    return this.getCachedData();
  }

  protected getClearedData(): PriceMap {
    return {};
  }

  #startFirstDataTrace(): void {
    this.endOpenFirstDataTrace();
    const id = crypto.randomUUID();
    this.#firstData = { id, startedAt: steadyClock.now() };
    trace({
      name: TraceName.PerpsWebSocketFirstPrice,
      op: TraceOperation.PerpsOperation,
      id,
      tags: buildPerpsCufStartTags(),
    });
  }

  #endFirstDataTrace(): void {
    if (!this.#firstData) return;
    const { id, startedAt } = this.#firstData;
    this.#firstData = undefined;
    const duration = Math.round(steadyClock.now() - startedAt);
    const { WebsocketPerformance } = PERFORMANCE_CONFIG.LoggingMarkers;
    DevLogger.log(`${WebsocketPerformance} PerpsWS: First price data received`, `${duration}ms`);
    endTrace({ name: TraceName.PerpsWebSocketFirstPrice, id, data: { success: true, duration } });
  }

  protected override endOpenFirstDataTrace(): void {
    if (!this.#firstData) return;
    const { id } = this.#firstData;
    this.#firstData = undefined;
    endTrace({ name: TraceName.PerpsWebSocketFirstPrice, id, data: { success: false, reason: 'disconnected' } });
  }
}
