import { type ISubscription, SubscriptionClient, WebSocketTransport } from '@nktkas/hyperliquid';
import { HYPERLIQUID_TRANSPORT_CONFIG } from '../constants/hyperLiquidConfig';
import type { PerpsOrderBookParams, Unsubscribe } from '../types/provider';
import type { PerpsOrderBook } from '../types/records';
import { ensureError } from '../utils/errors';
import { checkFeeds } from './checkAnswers';
import { type HyperLiquidApiUrls, type HyperLiquidClientServiceOptions, toSocketUrl } from './HyperLiquidClientService';
import { processAggregatedOrderBook } from './orderBook';

/** How long the socket stays open after its last subscription: changing the grouping ends one and starts another. */
const TEARDOWN_DELAY_MS = 5_000;

type Reader = Pick<PerpsOrderBookParams, 'levels' | 'onError'> & { callback: (book: PerpsOrderBook) => void };

/** One order book in one grouping, with its subscribers. */
type Feed = Pick<PerpsOrderBookParams, 'symbol' | 'nSigFigs' | 'mantissa'> & {
  key: string;
  readers: Set<Reader>;
  subscription?: ISubscription;
  /** Subscribes again when the socket is replaced. */
  reopen(): void;
};

export type AggregatedOrderBookConnectionOptions = Pick<HyperLiquidClientServiceOptions, 'transportConfig'> & {
  apiUrls: HyperLiquidApiUrls;
  /** Read whenever a new socket is needed. */
  isTestnet(): boolean;
};

/**
 * Order books grouped by the exchange, over a separate socket. Messages do not name their grouping, so each market has
 * one grouping at a time, and changing it needs a new socket.
 */
export class AggregatedOrderBookConnection {
  readonly #options: AggregatedOrderBookConnectionOptions;
  readonly #cleanups = new Set<() => void>();
  /** The grouping requested on this socket, by market. */
  readonly #groupings = new Map<string, string>();
  #feeds: Feed[] = [];
  #transport: WebSocketTransport | undefined;
  #transportIsTestnet: boolean | undefined;
  #shouldReplace = false;
  #teardown: ReturnType<typeof setTimeout> | undefined;

  constructor(options: AggregatedOrderBookConnectionOptions) {
    this.#options = options;
  }

  /** Reports the book at once and after every change. `onError` is called once, when the subscription ends. */
  subscribe({
    symbol,
    nSigFigs,
    mantissa,
    levels,
    callback,
    onError,
  }: PerpsOrderBookParams & { callback: (book: PerpsOrderBook) => void }): Unsubscribe {
    clearTimeout(this.#teardown);
    const key = [symbol, nSigFigs, mantissa].join('|');
    for (const other of this.#feeds.filter((feed) => feed.symbol === symbol && feed.key !== key)) {
      this.#fail(other, new Error('The book is now read in another grouping'));
    }
    const reader: Reader = { levels, callback, onError };
    const known = this.#feeds.find((feed) => feed.key === key);
    const feed: Feed = known ?? {
      symbol,
      nSigFigs,
      mantissa,
      key,
      readers: new Set(),
      reopen: () => this.#open(feed),
    };
    feed.readers.add(reader);
    if (!known) {
      this.#feeds.push(feed);
      this.#open(feed);
    }
    return () => {
      if (feed.readers.delete(reader) && feed.readers.size === 0) this.#drop(feed);
    };
  }

  /** Ends everything without calling the subscribers. */
  close(): void {
    clearTimeout(this.#teardown);
    for (const feed of this.#feeds.splice(0)) feed.readers.clear();
    this.#cleanups.clear();
    this.#closeTransport();
  }

  #open(feed: Feed): void {
    const { symbol, nSigFigs, mantissa, key } = feed;
    if ((this.#groupings.get(symbol) ?? key) !== key) this.#shouldReplace = true;
    const transport = this.#ensureTransport(this.#options.isTestnet());
    this.#groupings.set(symbol, key);
    this.#cleanups.add(feed.reopen);
    feed.subscription = undefined;

    const isCurrent = () => transport === this.#transport && this.#feeds.includes(feed);
    const fail = (error: unknown) => {
      if (!isCurrent()) return;
      this.#shouldReplace = true;
      this.#fail(feed, ensureError(error, 'AggregatedOrderBookConnection'));
    };
    new SubscriptionClient({ transport: checkFeeds(transport, fail) })
      .l2Book(
        { coin: symbol, nSigFigs, mantissa },
        (book) => {
          if (!isCurrent()) return;
          for (const { callback, levels } of [...feed.readers]) callback(processAggregatedOrderBook(book, levels));
        },
        { onError: fail },
      )
      .then((subscription) => {
        if (isCurrent()) feed.subscription = subscription;
        else leave(subscription);
      }, fail);
  }

  #fail(feed: Feed, error: Error): void {
    const readers = [...feed.readers];
    feed.readers.clear();
    this.#drop(feed);
    for (const { onError } of readers) onError?.(error);
  }

  #drop(feed: Feed): void {
    this.#feeds = this.#feeds.filter((one) => one !== feed);
    this.#cleanups.delete(feed.reopen);
    leave(feed.subscription);
    clearTimeout(this.#teardown);
    if (this.#feeds.length === 0) this.#teardown = setTimeout(() => this.#closeTransport(), TEARDOWN_DELAY_MS);
  }

  #ensureTransport(isTestnet: boolean): WebSocketTransport {
    const findUsable = () =>
      this.#transportIsTestnet === isTestnet && !this.#shouldReplace ? this.#transport : undefined;
    const known = findUsable();
    if (known) return known;
    this.#closeTransport();
    // Closing notifies the other subscribers, which may have opened a new socket already.
    const made = findUsable();
    if (made) return made;
    const { apiUrls, transportConfig = HYPERLIQUID_TRANSPORT_CONFIG } = this.#options;
    const url = toSocketUrl(apiUrls[isTestnet ? 'testnet' : 'mainnet']);
    this.#transport = new WebSocketTransport({ isTestnet, url, ...transportConfig });
    this.#transportIsTestnet = isTestnet;
    return this.#transport;
  }

  #closeTransport(): void {
    const transport = this.#transport;
    const cleanups = [...this.#cleanups];
    this.#cleanups.clear();
    this.#groupings.clear();
    this.#transport = undefined;
    this.#transportIsTestnet = undefined;
    this.#shouldReplace = false;
    for (const cleanup of cleanups) cleanup();
    transport?.close();
  }
}

/** Fails harmlessly when the connection is already closed. */
function leave(subscription: ISubscription | undefined): void {
  subscription?.unsubscribe().catch(() => {});
}
