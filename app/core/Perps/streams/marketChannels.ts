import type { PerpsPricesParams, PerpsPriceUpdate } from '@nembra/perps-controller';
import { pickSymbols } from './pickSymbols';
import { StreamChannel } from './StreamChannel';
import { getMarketScope } from './scopes';
import type { PriceUpdate, StreamSubscription, TopOfBook } from './types';

type BySymbol<Value> = Readonly<Record<string, Value>>;

/** Detailed data for the few markets whose screens are open. */
abstract class MarketChannel<Value extends object> extends StreamChannel<BySymbol<Value>> {
  readonly #latest = new Map<string, Value>();
  /** The exchange and network of the latest data. */
  #scope: string | undefined;
  #followed = '';

  protected abstract readonly detail: Partial<PerpsPricesParams>;
  protected abstract read(update: PerpsPriceUpdate): Value;

  /** Calls `callback` with undefined when the last value is no longer valid. */
  subscribeToSymbol({ symbol, callback }: { symbol: string; callback(value: Value | undefined): void }): () => void {
    return this.subscribeToSymbols({ symbols: [symbol], callback: ({ [symbol]: value }) => callback(value) });
  }

  /** Calls `callback` with all of these markets whenever one changes. */
  subscribeToSymbols({
    symbols,
    callback,
    throttleMs,
  }: StreamSubscription<BySymbol<Value>> & { symbols: readonly string[] }): () => void {
    const tell = () => callback(pickSymbols(this.getSnapshot() ?? {}, symbols));
    const leave = this.subscribe({ symbols, throttleMs, callback: tell });
    return () => {
      leave();
      if (this.hasSubscribers) this.connect();
    };
  }

  /** Also called when the subscribed markets change, to add or remove some. */
  connect(): void {
    const symbols = this.getSubscribedSymbols();
    const key = symbols.join();
    if ((this.isOpen && key === this.#followed) || !this.ensureReady()) return;
    const end = this.wsSubscription;
    for (const symbol of [...this.#latest.keys()]) if (!symbols.includes(symbol)) this.#latest.delete(symbol);
    this.#followed = key;
    this.open(() => this.#follow(symbols));
    end?.();
  }

  #follow(symbols: string[]): () => void {
    const scope = getMarketScope(this.ports);
    const callback = (updates: PerpsPriceUpdate[]) => {
      if (scope !== getMarketScope(this.ports)) return;
      this.#scope = scope;
      for (const update of updates) this.#latest.set(update.symbol, this.read(update));
      const told = updates.map(({ symbol }) => symbol);
      this.notifySubscribersForSymbols(Object.fromEntries(this.#latest), told);
    };
    return this.ports.getController()?.subscribeToPrices({ symbols, callback, ...this.detail }) ?? (() => {});
  }

  override disconnect(): void {
    super.disconnect();
    // A later subscriber must not get an outdated price as a live one.
    this.#latest.clear();
  }

  protected emptyCache(): void {
    this.#latest.clear();
  }

  protected override isCurrent(): boolean {
    return this.#scope === getMarketScope(this.ports);
  }

  getSnapshot(): BySymbol<Value> | null {
    return this.isCurrent() && this.#latest.size > 0 ? Object.fromEntries(this.#latest) : null;
  }

  protected getCachedData(): BySymbol<Value> | null {
    return this.getSnapshot();
  }

  protected getClearedData(): BySymbol<Value> {
    return {};
  }
}

export class TopOfBookStreamChannel extends MarketChannel<TopOfBook> {
  protected readonly name = 'TopOfBookStreamChannel';
  protected readonly detail = { includeOrderBook: true };

  protected read({ symbol, bestBid, bestAsk, spread }: PerpsPriceUpdate): TopOfBook {
    return { symbol, bestBid, bestAsk, spread, timestamp: Date.now() };
  }
}

/** The price together with open interest and volume. */
export class FocusedPriceStreamChannel extends MarketChannel<PriceUpdate> {
  protected readonly name = 'FocusedPriceStreamChannel';
  protected readonly detail = { includeMarketData: true };

  protected read(update: PerpsPriceUpdate): PriceUpdate {
    return { ...update, timestamp: Date.now(), isTradable: update.isTradable ?? true };
  }
}
