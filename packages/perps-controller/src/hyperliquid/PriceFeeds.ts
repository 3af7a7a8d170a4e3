import { isYoungerThan } from '@nembra/controller-host';
import type {
  ActiveAssetCtxWsEvent,
  AllMidsResponse,
  AllMidsWsEvent,
  AssetCtxsWsEvent,
  BboWsEvent,
  MetaAndAssetCtxsResponse,
  MetaResponse,
} from '@nktkas/hyperliquid';
import { VALIDATION_THRESHOLDS } from '../constants/perpsConfig';
import type { PerpsPricesParams, Unsubscribe } from '../types/provider';
import type { PerpsPriceUpdate } from '../types/records';
import { parseAssetName } from './adapters';
import { type BookTop, processBboData } from './orderBook';
import type { OpenChannel, SharedChannels } from './SharedChannels';

/** Older prices are not used for orders, for example after the phone was offline in a tunnel. */
const FRESH_PRICE_MS = 5_000;
const NAMES_PAUSE_MS = 2_000;

type AssetContext = MetaAndAssetCtxsResponse[1][number];
type MarketFigures = {
  prevDayPx: number;
  oraclePrice: number;
  funding: number;
  openInterest: number;
  volume24h: number;
};
type Subscriber = Omit<PerpsPricesParams, 'symbols'> & {
  symbols: ReadonlySet<string>;
  callback: (updates: PerpsPriceUpdate[]) => void;
  /** Updates to deliver when the throttle pause ends. */
  waiting: Map<string, PerpsPriceUpdate>;
  pause?: ReturnType<typeof setTimeout>;
};

type Options = {
  channels: SharedChannels;
  /** Calls `setMeta` with the answer. Market contexts arrive without names. */
  loadMeta(dex: string, options: { skipCache: boolean }): Promise<unknown>;
  report(error: unknown, method: string): void;
};

/** The prices of all markets with a subscriber. */
export class PriceFeeds {
  readonly #options: Options;
  readonly #subscribers = new Set<Subscriber>();
  readonly #updates = new Map<string, PerpsPriceUpdate>();
  readonly #heardAt = new Map<string, number>();
  readonly #figures = new Map<string, MarketFigures>();
  readonly #tops = new Map<string, BookTop>();
  readonly #mids = new Map<string, AllMidsResponse>();
  readonly #symbols = new Map<string, readonly string[]>();
  readonly #contexts = new Map<string, readonly AssetContext[]>();
  readonly #namesAskedAt = new Map<string, number>();
  readonly #heard = new WeakSet<object>();
  defaultThrottleMs = 0;

  constructor(options: Options) {
    this.#options = options;
  }

  subscribe({
    callback,
    symbols,
    ...params
  }: PerpsPricesParams & { callback: (updates: PerpsPriceUpdate[]) => void }): Unsubscribe {
    const subscriber: Subscriber = { ...params, callback, symbols: new Set(symbols), waiting: new Map() };
    // On a DEX without subscribers the last price may be days old.
    const known = symbols.filter(
      (symbol) => this.#isWatched(dexOf(symbol)) || this.getFreshPrice(symbol) !== undefined,
    );
    this.#subscribers.add(subscriber);
    this.#tell(subscriber, known);
    const channels = this.#openChannels(subscriber);
    return () => {
      if (!this.#subscribers.delete(subscriber)) return;
      clearTimeout(subscriber.pause);
      for (const leave of channels) leave();
      for (const dex of new Set(symbols.map(dexOf))) {
        if (this.#isWatched(dex)) continue;
        this.#contexts.delete(dex);
        this.#mids.delete(dex);
      }
    };
  }

  #isWatched(dex: string): boolean {
    return [...this.#subscribers].some(({ symbols }) => [...symbols].some((symbol) => dexOf(symbol) === dex));
  }

  /** The last price, while it is recent enough for an order. */
  getFreshPrice(symbol: string): string | undefined {
    const ageMs = Date.now() - (this.#heardAt.get(symbol) ?? 0);
    // After the clock was set back, a price's age is unknown.
    return ageMs >= 0 && ageMs <= FRESH_PRICE_MS ? this.#updates.get(symbol)?.price : undefined;
  }

  getMids(dex: string): AllMidsResponse | undefined {
    return this.#mids.get(dex);
  }

  setMeta(dex: string, { universe }: Pick<MetaResponse, 'universe'>): void {
    const hasWaited = !this.#symbols.get(dex)?.length;
    this.#symbols.set(
      dex,
      universe.map(({ name }) => name),
    );
    const contexts = hasWaited && this.#contexts.get(dex);
    if (contexts) this.#readContexts(dex, contexts);
  }

  setContexts(dex: string, contexts: readonly AssetContext[]): void {
    this.#contexts.set(dex, contexts);
    this.#readContexts(dex, contexts);
  }

  clear(): void {
    for (const { pause } of this.#subscribers) clearTimeout(pause);
    const all = [
      this.#updates,
      this.#heardAt,
      this.#figures,
      this.#tops,
      this.#mids,
      this.#symbols,
      this.#contexts,
      this.#namesAskedAt,
    ];
    for (const cache of [this.#subscribers, ...all]) cache.clear();
  }

  #openChannels({ symbols, includeMarketData, includeOrderBook }: Subscriber): Unsubscribe[] {
    const dexs = new Set([...symbols].map(dexOf));
    const opened: Unsubscribe[] = [];
    for (const dex of dexs) {
      const of = dex ? { dex } : {};
      if (!this.#symbols.has(dex)) this.#loadNames(dex);
      opened.push(
        this.#listen<AssetCtxsWsEvent>(
          `assetCtxs|${dex}`,
          (client, ...rest) => client.assetCtxs(of, ...rest),
          ({ ctxs }) => this.setContexts(dex, ctxs),
        ),
      );
      if (dex) opened.push(this.#openMids(dex));
    }
    for (const symbol of symbols) {
      if (includeMarketData) opened.push(this.#openContext(symbol));
      if (includeOrderBook) opened.push(this.#openTop(symbol));
    }
    return opened;
  }

  /**
   * Replayed messages are ignored: every new subscriber gets the last one again, which would make old prices look
   * fresh.
   */
  #listen<Event extends object>(key: string, open: OpenChannel<Event>, listener: (event: Event) => void): Unsubscribe {
    return this.#options.channels.listen<Event>(key, open, (event) => {
      if (this.#heard.has(event)) return;
      this.#heard.add(event);
      listener(event);
    });
  }

  #openMids(dex: string): Unsubscribe {
    return this.#listen<AllMidsWsEvent>(
      `allMids|${dex}`,
      (client, ...rest) => client.allMids({ dex }, ...rest),
      ({ mids }) => {
        this.#mids.set(dex, mids);
        this.#notePrices(Object.entries(mids));
      },
    );
  }

  #openContext(coin: string): Unsubscribe {
    return this.#listen<ActiveAssetCtxWsEvent>(
      `activeAssetCtx|${coin}`,
      (client, ...rest) => client.activeAssetCtx({ coin }, ...rest),
      ({ ctx }) => this.#noteContexts([[coin, ctx]]),
    );
  }

  #openTop(coin: string): Unsubscribe {
    return this.#listen<BboWsEvent>(
      `bbo|${coin}`,
      (client, ...rest) => client.bbo({ coin }, ...rest),
      (data) =>
        processBboData({
          symbol: coin,
          data,
          orderBookCache: this.#tops,
          cachedPriceData: this.#updates,
          createPriceUpdate: (symbol, price) => this.#createPriceUpdate(symbol, price),
          notifySubscribers: () => this.#notifyAllPriceSubscribers([coin]),
        }),
    );
  }

  /** After a failure, the next message asks again, but not more often than every two seconds. */
  #loadNames(dex: string): void {
    if (isYoungerThan(NAMES_PAUSE_MS, this.#namesAskedAt.get(dex) ?? 0)) return;
    this.#namesAskedAt.set(dex, Date.now());
    const { loadMeta, report } = this.#options;
    loadMeta(dex, { skipCache: this.#symbols.has(dex) }).catch((error) => report(error, 'loadMeta'));
  }

  #readContexts(dex: string, contexts: readonly AssetContext[]): void {
    const symbols = this.#symbols.get(dex);
    // More contexts than names: a market has been listed since.
    if (!symbols || contexts.length > symbols.length) this.#loadNames(dex);
    if (!symbols) return;
    this.#noteContexts(
      symbols.flatMap((symbol, index) => {
        const context = contexts[index];
        return context && symbol ? [[symbol, context] as const] : [];
      }),
    );
  }

  #noteContexts(contexts: readonly (readonly [symbol: string, context: AssetContext])[]): void {
    for (const [symbol, context] of contexts) {
      this.#figures.set(symbol, {
        prevDayPx: Number(context.prevDayPx),
        oraclePrice: Number(context.oraclePx),
        funding: Number(context.funding),
        openInterest: Number(context.openInterest) * Number(context.markPx),
        volume24h: Number(context.dayNtlVlm),
      });
    }
    this.#notePrices(contexts.map(([symbol, { midPx, markPx }]) => [symbol, midPx ?? markPx]));
  }

  #notePrices(prices: readonly (readonly [symbol: string, price: string])[]): void {
    const usable = prices.filter(([, price]) => Number(price) > 0);
    for (const [symbol, price] of usable) {
      this.#heardAt.set(symbol, Date.now());
      this.#updates.set(symbol, this.#createPriceUpdate(symbol, price));
    }
    this.#notifyAllPriceSubscribers(usable.map(([symbol]) => symbol));
  }

  #createPriceUpdate(symbol: string, price: string): PerpsPriceUpdate {
    const figures = this.#figures.get(symbol);
    const { bestBid, bestAsk, spread } = this.#tops.get(symbol) ?? {};
    const midPrice = Number(price);
    const before = figures?.prevDayPx ?? 0;
    return {
      symbol,
      price,
      timestamp: Date.now(),
      ...(before > 0 && { percentChange24h: (((midPrice - before) / before) * 100).toFixed(2) }),
      ...(figures?.oraclePrice && { markPrice: String(figures.oraclePrice) }),
      ...(bestBid && { bestBid }),
      ...(bestAsk && { bestAsk }),
      ...(spread && { spread }),
      ...(figures && { funding: figures.funding }),
      isTradable: isMarketTradable({ midPrice, oraclePrice: figures?.oraclePrice }),
    };
  }

  #notifyAllPriceSubscribers(symbols: readonly string[]): void {
    for (const subscriber of [...this.#subscribers]) this.#tell(subscriber, symbols);
  }

  #tell(subscriber: Subscriber, symbols: readonly string[]): void {
    for (const symbol of symbols) {
      const update = subscriber.symbols.has(symbol) && this.#updates.get(symbol);
      if (!update) continue;
      const { openInterest, volume24h } = (subscriber.includeMarketData && this.#figures.get(symbol)) || {};
      subscriber.waiting.set(symbol, { ...update, ...(volume24h !== undefined && { openInterest, volume24h }) });
    }
    if (!subscriber.pause) this.#deliver(subscriber);
  }

  #deliver(subscriber: Subscriber): void {
    subscriber.pause = undefined;
    if (subscriber.waiting.size === 0 || !this.#subscribers.has(subscriber)) return;
    const updates = [...subscriber.waiting.values()];
    subscriber.waiting.clear();
    const throttleMs = subscriber.throttleMs ?? this.defaultThrottleMs;
    if (throttleMs > 0) subscriber.pause = setTimeout(() => this.#deliver(subscriber), throttleMs);
    try {
      subscriber.callback(updates);
    } catch (error) {
      this.#options.report(error, 'subscribeToPrices');
    }
  }
}

const dexOf = (symbol: string): string => parseAssetName(symbol).dex ?? '';

/** Whether the price is close enough to the oracle's. Always true without an oracle price. */
export function isMarketTradable({
  midPrice,
  oraclePrice,
  deviationLimit = VALIDATION_THRESHOLDS.PriceDeviation,
}: {
  midPrice: number;
  oraclePrice: number | undefined;
  deviationLimit?: number;
}): boolean {
  return !oraclePrice || Math.abs(midPrice - oraclePrice) / oraclePrice <= deviationLimit;
}
