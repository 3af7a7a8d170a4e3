/*
 * Shares three reconnecting sockets among callers that listen to games, share prices, order books
 * and coin prices. A subscribe call records the callback, opens the socket if necessary and,
 * except for coin prices, hands over what is already cached; the function it returns undoes this
 * and closes the socket after the last subscriber. Messages are parsed, cached and then delivered:
 * games at once, share prices and books through a throttle, coin prices by a timer. The
 * subscription collections decide everything else: whether a socket may reconnect, what it asks
 * for when it opens, and which messages are kept.
 */
import { GameCache, type GameUpdate } from '../sports/GameCache';
import { averageOver, type CryptoPriceUpdate } from './averageOver';
import { getPolymarketEndpoints, log, reportFailure } from './platform';
import { SocketLine } from './SocketLine';
import {
  type BookLevel,
  type MarketWebSocketEvent,
  parseCryptoMessageData,
  parseMarketMessageData,
  parseSportsMessageData,
} from './socketMessages';
import { Throttle } from './Throttle';

/** Prices of a share in dollars; 0 where there is no offer. */
export type MarketPriceUpdate = { tokenId: string; price?: number; bestBid: number; bestAsk: number };
/** The best offers come first. */
export type OrderBookState = {
  tokenId: string;
  bids: { price: number; size: number }[];
  asks: { price: number; size: number }[];
  /**
   * Local time in milliseconds at which the book arrived or was seeded, not a time sent by the
   * venue.
   */
  timestamp: number;
};
type Connections = { sportsConnected: boolean; marketConnected: boolean; rtdsConnected: boolean };
/**
 * The counts are entries, not callbacks: two listeners to the same game, book or set of tokens
 * count once, while each coin price subscription counts separately.
 */
export type PredictConnectionStatus = Connections & {
  gameSubscriptionCount: number;
  priceSubscriptionCount: number;
  cryptoPriceSubscriptionCount: number;
  orderbookSubscriptionCount: number;
};

type Callback<Update> = (update: Update) => void;
/**
 * Maps the price, as the text that was received, to its size. The levels are unsorted and may hold
 * impossible prices; `sortBook` removes those on reading.
 */
type Book = { bids: Map<string, number>; asks: Map<string, number>; timestamp: number };
type CryptoSubscription = {
  topic: string;
  /**
   * Normalized by `toCoin`, as are the symbols of incoming messages, so that the two can be
   * compared.
   */
  symbols: Set<string>;
  callback: Callback<CryptoPriceUpdate>;
  windowMs: number;
  /**
   * Belongs to this subscription alone, so listeners with different windows for the same coin do
   * not mix their data.
   */
  observations: CryptoPriceUpdate[];
};

const CRYPTO_TOPIC = 'crypto_prices_chainlink';
const CRYPTO_FLUSH_MS = 250;
const MOST_DISORDER_MS = 60_000;

/** The venue's sockets. Each is open while it has subscribers. */
export class WebSocketManager {
  static #instance: WebSocketManager | undefined;
  /**
   * An entry exists only while it has callbacks, here and in the next two maps. Their sizes
   * therefore tell whether a socket is still needed.
   */
  readonly #games = new Map<string, Set<Callback<GameUpdate>>>();
  readonly #prices = new Map<string, { tokenIds: Set<string>; callbacks: Set<Callback<MarketPriceUpdate[]>> }>();
  readonly #orderbooks = new Map<string, { callbacks: Set<Callback<OrderBookState>>; throttle: Throttle }>();
  readonly #cryptoPrices = new Set<CryptoSubscription>();
  /**
   * Survives `cleanup()`, unlike the other subscribers.
   */
  readonly #statusSubscribers = new Set<Callback<Connections>>();
  readonly #marketPriceCache = new Map<string, MarketPriceUpdate>();
  readonly #orderbookState = new Map<string, Book>();
  /**
   * Tokens whose price changed since the last flush. A token that changes many times is listed
   * once, and the flush reads its latest price from the cache.
   */
  #pendingTokenIds = new Set<string>();
  readonly #priceThrottle = new Throttle(() => this.#flushMarketPriceUpdates());
  /**
   * The keys are topic and coin, such as "crypto_prices_chainlink|btc". A newer price overwrites
   * the one that still waits for the flush.
   */
  readonly #cryptoPriceBuffer = new Map<string, CryptoPriceUpdate>();
  readonly #latestObservations = new Map<string, number>();
  #cryptoTimer: ReturnType<typeof setInterval> | undefined;
  #lastStatus: Connections | undefined;
  #isPaused = false;

  readonly #sports = new SocketLine({
    feed: 'sports',
    getUrl: () => getPolymarketEndpoints().SPORTS_WS_ENDPOINT,
    isNeeded: () => !this.#isPaused && this.#games.size > 0,
    onData: (data) => this.#handleSportsMessage(data),
    onStatus: () => this.#emitConnectionStatusIfChanged(),
    // While the connection is closed, a game goes on, and its cached state becomes outdated.
    onClose: () => GameCache.getInstance().clear(),
    pingMs: 10_000,
  });
  readonly #market = new SocketLine({
    feed: 'market',
    getUrl: () => getPolymarketEndpoints().MARKET_WS_ENDPOINT,
    isNeeded: () => !this.#isPaused && this.#prices.size + this.#orderbooks.size > 0,
    // Runs after every connect and also covers subscriptions made while the socket was closed or
    // connecting, whose own messages were not sent. A token with both price and book subscribers
    // is requested once.
    onOpen: () => {
      const tokenIds = [...this.#prices.values()].flatMap(({ tokenIds }) => [...tokenIds]);
      const assets_ids = [...new Set([...tokenIds, ...this.#orderbooks.keys()])];
      if (assets_ids.length > 0) this.#market.send({ type: 'market', assets_ids });
    },
    onData: (data) => this.#handleMarketMessage(data),
    onStatus: () => this.#emitConnectionStatusIfChanged(),
    pingMs: 10_000,
    silenceMs: 60_000,
  });
  readonly #rtds = new SocketLine({
    feed: 'rtds',
    getUrl: () => getPolymarketEndpoints().RTDS_WS_ENDPOINT,
    isNeeded: () => !this.#isPaused && this.#cryptoPrices.size > 0,
    // Several subscriptions can share a topic, which is requested once.
    onOpen: () => {
      for (const topic of new Set([...this.#cryptoPrices].map((one) => one.topic)))
        this.#askForTopic('subscribe', topic);
    },
    onData: (data) => this.#handleCryptoMessage(data),
    onStatus: () => this.#emitConnectionStatusIfChanged(),
    pingMs: 5000,
    silenceMs: 15_000,
    isPatient: true,
  });

  static getInstance(): WebSocketManager {
    WebSocketManager.#instance ??= new WebSocketManager();
    return WebSocketManager.#instance;
  }

  /** Reports the state of a game, at once if it is known. */
  subscribeToGame(gameId: string, callback: Callback<GameUpdate>): () => void {
    const callbacks = this.#games.get(gameId) ?? new Set();
    this.#games.set(gameId, callbacks.add(callback));
    this.#ensure(this.#sports);
    const known = GameCache.getInstance().get(gameId);
    if (known) deliver(callback, known, 'Game', 'sports', { gameId });
    return () => {
      callbacks.delete(callback);
      // The identity check protects a newer subscriber. After `cleanup()` the same game may have a
      // fresh set, which an old unsubscribe function must not remove.
      if (callbacks.size === 0 && this.#games.get(gameId) === callbacks) this.#games.delete(gameId);
      if (this.#games.size > 0) return;
      // `close()` does not call `onClose`, so the cache has to be cleared separately.
      this.#sports.close();
      GameCache.getInstance().clear();
    };
  }

  /** Reports the latest price of each token that has changed. */
  subscribeToMarketPrices(tokenIds: string[], callback: Callback<MarketPriceUpdate[]>): () => void {
    // The order and repetition of tokens do not matter: ["b", "a", "a"] and ["a", "b"] both give
    // "a,b" and share one subscription.
    const key = [...new Set(tokenIds)].sort((one, other) => one.localeCompare(other)).join(',');
    const subscription = this.#prices.get(key) ?? { tokenIds: new Set(tokenIds), callbacks: new Set() };
    subscription.callbacks.add(callback);
    this.#prices.set(key, subscription);
    this.#askForTokens('subscribe', [...subscription.tokenIds]);
    const known = tokenIds.map((id) => this.#marketPriceCache.get(id)).filter((update) => update !== undefined);
    if (known.length > 0) deliver(callback, known, 'Market price', 'market', { key });
    return () => {
      subscription.callbacks.delete(callback);
      // Calling this twice, or after `cleanup()`, must not remove a later subscription with the
      // same key.
      if (subscription.callbacks.size > 0 || this.#prices.get(key) !== subscription) return;
      this.#prices.delete(key);
      this.#leaveTokens([...subscription.tokenIds]);
    };
  }

  /** Reports the order book of a token. */
  subscribeToOrderbook(tokenId: string, callback: Callback<OrderBookState>): () => void {
    const subscription = this.#orderbooks.get(tokenId) ?? {
      callbacks: new Set(),
      throttle: new Throttle(() => this.#emitOrderbook(tokenId)),
    };
    subscription.callbacks.add(callback);
    this.#orderbooks.set(tokenId, subscription);
    this.#askForTokens('subscribe', [tokenId]);
    const snapshot = this.#buildOrderbookSnapshot(tokenId);
    if (snapshot) deliver(callback, snapshot, 'Orderbook', 'market', { tokenId });
    return () => {
      subscription.callbacks.delete(callback);
      if (subscription.callbacks.size > 0 || this.#orderbooks.get(tokenId) !== subscription) return;
      subscription.throttle.cancel();
      // The entry must be gone before `#leaveTokens` runs, because that method looks in the maps
      // to see who still needs the token.
      this.#orderbooks.delete(tokenId);
      this.#orderbookState.delete(tokenId);
      this.#leaveTokens([tokenId]);
    };
  }

  /** Shows a first book until the socket sends one. Ignored if the socket was faster, since its data is newer. */
  seedOrderbookSnapshot(tokenId: string, { bids, asks }: { bids: BookLevel[]; asks: BookLevel[] }): void {
    // Without a subscriber the book is not stored, since no unsubscribe would later remove it.
    if (!this.#orderbooks.has(tokenId) || this.#orderbookState.has(tokenId)) return;
    this.#orderbookState.set(tokenId, { bids: readLevels(bids), asks: readLevels(asks), timestamp: Date.now() });
    this.#emitOrderbook(tokenId);
  }

  /** Reports the prices of coins such as "BTC"; with a window, their mean over so many seconds. */
  subscribeToCryptoPrices(
    symbols: string[],
    callback: Callback<CryptoPriceUpdate>,
    { twapWindowSeconds = 0 }: { twapWindowSeconds?: number } = {},
  ): () => void {
    const topic = CRYPTO_TOPIC;
    // Must be read before the new subscription is added, or the topic would never look new.
    const isNewTopic = ![...this.#cryptoPrices].some((one) => one.topic === topic);
    const subscription: CryptoSubscription = {
      topic,
      symbols: new Set(symbols.map(toCoin)),
      callback,
      windowMs: twapWindowSeconds * 1000,
      observations: [],
    };
    this.#cryptoPrices.add(subscription);
    this.#ensure(this.#rtds);
    // Reaches the venue only if the socket is already open; otherwise `onOpen` asks for the topic.
    if (isNewTopic) this.#askForTopic('subscribe', topic);
    return () => {
      // False on a second call or after `cleanup()`, so the socket is not closed under later
      // subscribers.
      if (!this.#cryptoPrices.delete(subscription)) return;
      if (this.#cryptoPrices.size === 0) {
        this.#rtds.close();
        this.#forgetCryptoPrices();
      } else if (![...this.#cryptoPrices].some((one) => one.topic === topic)) this.#askForTopic('unsubscribe', topic);
    };
  }

  subscribeToConnectionStatus(callback: Callback<Connections>): () => void {
    this.#statusSubscribers.add(callback);
    // The current state is given at once; later calls come only when one of the three flags
    // changes.
    callback(this.#readConnections());
    return () => void this.#statusSubscribers.delete(callback);
  }

  getConnectionStatus(): PredictConnectionStatus {
    return {
      ...this.#readConnections(),
      gameSubscriptionCount: this.#games.size,
      priceSubscriptionCount: this.#prices.size,
      cryptoPriceSubscriptionCount: this.#cryptoPrices.size,
      orderbookSubscriptionCount: this.#orderbooks.size,
    };
  }

  /** Reconnects every socket that has subscribers, also those that were given up. */
  reconnectAll(): void {
    // Open sockets are replaced too. A line without subscribers only has its counters reset.
    for (const line of [this.#sports, this.#market, this.#rtds]) line.restart();
  }

  /** In the background the sockets are closed; they reopen when the app returns. */
  setInForeground(isInForeground: boolean): void {
    if (this.#isPaused === !isInForeground) return;
    // Must be set before reconnecting, because `isNeeded` of each line reads it. The subscriptions
    // stay in place during the pause, so the sockets can request them again afterwards.
    this.#isPaused = !isInForeground;
    if (isInForeground) this.reconnectAll();
    else this.#closeAll();
  }

  /** Removes all subscribers except those of the connection state. */
  cleanup(): void {
    // Comes before the maps are cleared, since `#forgetMarkets` finds the throttles only through
    // `#orderbooks`.
    for (const { throttle } of this.#orderbooks.values()) throttle.cancel();
    this.#games.clear();
    this.#prices.clear();
    this.#orderbooks.clear();
    this.#cryptoPrices.clear();
    this.#closeAll();
  }

  #closeAll(): void {
    // Closing first detaches the message handlers, so nothing refills the caches that are cleared
    // next.
    for (const line of [this.#sports, this.#market, this.#rtds]) line.close();
    GameCache.getInstance().clear();
    this.#forgetMarkets();
    this.#forgetCryptoPrices();
  }

  #ensure(line: SocketLine): void {
    // During a pause a subscriber is only recorded; the return to the foreground opens the socket.
    if (!this.#isPaused) line.ensure();
  }

  #askForTokens(operation: 'subscribe' | 'unsubscribe', assets_ids: string[]): void {
    // Only a subscription may open the socket; leaving a token is no reason to connect.
    if (operation === 'subscribe') this.#ensure(this.#market);
    if (assets_ids.length > 0) this.#market.send({ operation, assets_ids });
  }

  #askForTopic(action: 'subscribe' | 'unsubscribe', topic: string): void {
    this.#rtds.send({ action, subscriptions: [{ topic, type: 'update' }] });
  }

  #isPriced(tokenId: string): boolean {
    return [...this.#prices.values()].some(({ tokenIds }) => tokenIds.has(tokenId));
  }

  /**
   * The caller must already have removed its own subscription, otherwise the tokens still count as
   * used.
   */
  #leaveTokens(tokenIds: string[]): void {
    // A price without subscribers is no longer updated, so the next subscriber must not get it.
    for (const id of tokenIds) if (!this.#isPriced(id)) this.#marketPriceCache.delete(id);
    if (this.#prices.size + this.#orderbooks.size === 0) {
      this.#market.close();
      this.#forgetMarkets();
      return;
    }
    // A token is given up only if no price or book subscriber is left. If "7" loses its last price
    // listener but still has a book, the list is empty and nothing is sent.
    this.#askForTokens(
      'unsubscribe',
      tokenIds.filter((id) => !this.#isPriced(id) && !this.#orderbooks.has(id)),
    );
  }

  #forgetMarkets(): void {
    this.#marketPriceCache.clear();
    this.#pendingTokenIds.clear();
    this.#priceThrottle.cancel();
    this.#orderbookState.clear();
    // The book subscriptions remain, but their waiting runs are dropped, so the next book is
    // delivered immediately.
    for (const { throttle } of this.#orderbooks.values()) throttle.cancel();
  }

  #forgetCryptoPrices(): void {
    clearInterval(this.#cryptoTimer);
    // Lets the next message start a new timer through `??=`.
    this.#cryptoTimer = undefined;
    this.#cryptoPriceBuffer.clear();
    this.#latestObservations.clear();
  }

  #handleSportsMessage(data: unknown): void {
    const update = parseSportsMessageData(data);
    if (!update) return;
    // Also done for games without a listener, so that a later subscriber gets the state at once.
    GameCache.getInstance().update(update);
    const { gameId } = update;
    // The copy keeps the loop stable when a callback subscribes or unsubscribes.
    for (const callback of [...(this.#games.get(gameId) ?? [])])
      deliver(callback, update, 'Game', 'sports', { gameId });
  }

  #handleMarketMessage(data: unknown): void {
    const event = parseMarketMessageData(data);
    if (!event) return;
    if (event.event_type === 'book') this.#handleBookEvent(event);
    // A missing bid or ask becomes 0, which stands for no offer.
    for (const { asset_id, price, best_bid = 0, best_ask = 0 } of event.price_changes ?? []) {
      this.#notePrice({ tokenId: asset_id, price, bestBid: best_bid, bestAsk: best_ask });
    }
  }

  #handleBookEvent({ asset_id: tokenId, bids = [], asks = [] }: MarketWebSocketEvent): void {
    const subscription = tokenId && this.#orderbooks.get(tokenId);
    if (!tokenId || !(subscription || this.#isPriced(tokenId))) return;
    const book = { bids: readLevels(bids), asks: readLevels(asks), timestamp: Date.now() };
    const { bids: sortedBids, asks: sortedAsks } = sortBook(tokenId, book);
    // The best offers are taken after sorting, so a bid of 9 or an ask of -1 is never the best.
    // The update carries no `price`, and since the cached entry is replaced whole, an earlier
    // `price` disappears.
    this.#notePrice({ tokenId, bestBid: sortedBids[0]?.price ?? 0, bestAsk: sortedAsks[0]?.price ?? 0 });
    if (!subscription) return;
    // Stored before `schedule()`, which may emit the book immediately.
    this.#orderbookState.set(tokenId, book);
    subscription.throttle.schedule();
  }

  #notePrice(update: MarketPriceUpdate): void {
    const { tokenId } = update;
    // Keeps tokens that only have book subscribers out of the price cache.
    if (!this.#isPriced(tokenId)) return;
    this.#marketPriceCache.set(tokenId, update);
    // Cache and pending set must both be filled before `schedule()`, because the first call in a
    // quiet period flushes synchronously.
    this.#pendingTokenIds.add(tokenId);
    this.#priceThrottle.schedule();
  }

  #flushMarketPriceUpdates(): void {
    const pending = [...this.#pendingTokenIds];
    // Replaced before delivery, so a change noted while callbacks run is kept for the next flush.
    this.#pendingTokenIds = new Set();
    for (const [key, { tokenIds, callbacks }] of [...this.#prices]) {
      // With "7" and "8" pending, a subscription to "7" and "9" receives only "7". A token that
      // was left during this flush is no longer cached and is skipped.
      const updates = pending
        .filter((id) => tokenIds.has(id))
        .map((id) => this.#marketPriceCache.get(id))
        .filter((update) => update !== undefined);
      if (updates.length === 0) continue;
      for (const callback of [...callbacks]) deliver(callback, updates, 'Market price', 'market', { key });
    }
  }

  #buildOrderbookSnapshot(tokenId: string): OrderBookState | undefined {
    const book = this.#orderbookState.get(tokenId);
    // Sorts anew on each read, so a snapshot does not share its level arrays with earlier ones.
    return book && sortBook(tokenId, book);
  }

  #emitOrderbook(tokenId: string): void {
    const snapshot = this.#buildOrderbookSnapshot(tokenId);
    if (!snapshot) return;
    const callbacks = [...(this.#orderbooks.get(tokenId)?.callbacks ?? [])];
    for (const callback of callbacks) deliver(callback, snapshot, 'Orderbook', 'market', { tokenId });
  }

  #handleCryptoMessage(data: unknown): void {
    const message = parseCryptoMessageData(data);
    if (!message) return;
    const { topic, timestamp, value: price } = message;
    const symbol = toCoin(message.symbol);
    const key = `${topic}|${symbol}`;
    // With a latest time of 100_000, a message of 95_000 is dropped as out of order, but one of
    // 40_000 is a full minute behind: it is accepted and sets the latest time back. Without an
    // entry, 0 lets the first message through.
    const latest = this.#latestObservations.get(key) ?? 0;
    // One message with a time far in the future must not block all later ones.
    if (timestamp < latest && latest - timestamp < MOST_DISORDER_MS) return;
    this.#latestObservations.set(key, timestamp);
    this.#cryptoPriceBuffer.set(key, { symbol, price, timestamp });
    // The first price waits up to 250 ms too, since the timer only starts with it.
    this.#cryptoTimer ??= setInterval(() => this.#flushCryptoPriceBuffer(), CRYPTO_FLUSH_MS);
  }

  #flushCryptoPriceBuffer(): void {
    // One round without new prices stops the timer; the next accepted message starts it again.
    if (this.#cryptoPriceBuffer.size === 0) {
      clearInterval(this.#cryptoTimer);
      this.#cryptoTimer = undefined;
      return;
    }
    const updates = [...this.#cryptoPriceBuffer];
    this.#cryptoPriceBuffer.clear();
    for (const subscription of [...this.#cryptoPrices]) {
      for (const [key, update] of updates) {
        const { topic, symbols, callback } = subscription;
        // The topic is part of the comparison, so the same coin from another topic does not match.
        if (key !== `${topic}|${update.symbol}` || !symbols.has(update.symbol)) continue;
        // At most one price per coin and flush gets here, so a mean is built from these and not
        // from every message.
        deliver(callback, averageOver(subscription, update), 'Crypto price', 'rtds', { symbol: update.symbol });
      }
    }
  }

  #readConnections(): Connections {
    return {
      sportsConnected: this.#sports.isOpen,
      marketConnected: this.#market.isOpen,
      rtdsConnected: this.#rtds.isOpen,
    };
  }

  #emitConnectionStatusIfChanged(): void {
    const status = this.#readConnections();
    const last = this.#lastStatus;
    const names = ['sportsConnected', 'marketConnected', 'rtdsConnected'] as const;
    // The lines call this on every open and drop, often without a change. The first call always
    // reports, as there is no earlier state.
    if (last && names.every((name) => last[name] === status[name])) return;
    // Set before delivery, so a change caused by a callback is compared with the newest state.
    this.#lastStatus = status;
    for (const callback of [...this.#statusSubscribers]) deliver(callback, status, 'Connection status', 'all', {});
  }
}

/** An error in one callback must not keep the update from the others. */
function deliver<Update>(
  callback: Callback<Update>,
  update: Update,
  kind: string,
  feed: string,
  details: Record<string, unknown>,
): void {
  try {
    callback(update);
  } catch (error) {
    log(`WebSocketManager: ${kind} subscriber failed`, error, details);
    reportFailure('deliver', error, { feed, ...details });
  }
}

/**
 * Sizes such as "0", "abc" or "Infinity" are left out. If two remaining levels have the same price
 * text, the later one wins.
 */
const readLevels = (levels: BookLevel[]) =>
  new Map(
    levels.map(({ price, size }) => [price, Number(size)] as const).filter(([, size]) => size > 0 && size < Infinity),
  );

/**
 * Keeps only prices strictly between 0 and 1, which also removes text that is not a number.
 * Direction -1 puts the highest bid first, 1 the lowest ask: bids 0.39 and 0.4 become 0.4, 0.39.
 */
function sortBook(tokenId: string, { bids, asks, timestamp }: Book): OrderBookState {
  const sort = (levels: Map<string, number>, direction: 1 | -1) =>
    [...levels]
      .map(([price, size]) => ({ price: Number(price), size }))
      .filter(({ price }) => price > 0 && price < 1)
      .sort((one, other) => direction * (one.price - other.price));
  return { tokenId, bids: sort(bids, -1), asks: sort(asks, 1), timestamp };
}

/** "BTC", "btcusdt" and "btc/usd" are the same coin. */
const toCoin = (symbol: string) => symbol.toLowerCase().replace(/\/?usdt?$/, '');
