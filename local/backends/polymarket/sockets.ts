/*
 * Pushes game scores, order books and coin prices to clients as the venue changes. `serve` picks a
 * handler by path, and the handler counts the socket, registers with the venue and reads the
 * client's messages. Subscriptions live in the handler's closure, so each socket has its own and
 * they end with it. What a venue registration returns is handed to `onClose`, so that a closed
 * socket gets no further messages.
 */
import * as v from 'valibot';
import { RequestError } from '../../http';
import type { Socket, Surroundings } from '../backend';
import { describeBook, toText } from './books';
import type { TickedCoin } from './CryptoTicker';
import type { Market } from './Market';
import type { Venue, VenueEvent } from './Venue';

/** The sports socket sends this for every game, without a subscription. */
export type GameMessage = {
  gameId: number;
  leagueAbbreviation: string;
  slug: string;
  homeTeam: string;
  awayTeam: string;
  status: 'Scheduled' | 'InProgress' | 'Final';
  score: string;
  period: string;
  elapsed: string;
  live: boolean;
  ended: boolean;
  /**
   * Present only once the game's state has an end time, as ISO text.
   */
  finished_timestamp?: string;
  turn?: string;
};

/** The market socket sends this when a price changes, between two messages with the order book. */
export type PriceChangeMessage = {
  event_type: 'price_change';
  market: string;
  timestamp: string;
  /**
   * Holds one entry for each outcome of the market that the socket subscribed to, so one or two.
   */
  price_changes: {
    asset_id: string;
    price: string;
    size: string;
    side: 'BUY' | 'SELL';
    best_bid: string;
    best_ask: string;
  }[];
};

export type CryptoMessage = {
  topic: string;
  type: 'update';
  timestamp: number;
  payload: { symbol: string; timestamp: number; value: number };
};

/**
 * A message without `operation` subscribes; only "unsubscribe" removes ids.
 */
const MarketWishSchema = v.object({
  type: v.optional(v.string()),
  operation: v.optional(v.picklist(['subscribe', 'unsubscribe'])),
  assets_ids: v.array(v.string()),
});
const LiveWishSchema = v.object({
  action: v.picklist(['subscribe', 'unsubscribe']),
  subscriptions: v.array(v.object({ topic: v.string(), type: v.string(), filters: v.optional(v.string()) })),
});

/** Serves the web sockets /sports/ws, /subscriptions/ws/market and /live-data. Each answers "PING" with "PONG". */
export function createSockets(world: Surroundings, venue: Venue) {
  // Counts the sockets open now by kind. The object is returned to the caller, so it must be
  // changed in place and not replaced.
  const open = { sports: 0, market: 0, liveData: 0 };
  const count = (name: keyof typeof open, socket: Socket) => {
    open[name]++;
    socket.onClose(() => void open[name]--);
  };

  const serveSports = (socket: Socket) => {
    count('sports', socket);
    // Games can have child events, which are skipped so that a game is told only through its
    // parent event.
    const tell = (event: VenueEvent) => event.game && !event.parentId && socket.send(describeGame(event));
    // A new client first gets the games already live; others follow when they change.
    for (const event of venue.list()) if (event.game?.state.live) tell(event);
    socket.onClose(venue.onGame(tell));
    socket.onMessage((message) => void answerPing(socket, message));
  };

  const serveMarkets = (socket: Socket) => {
    count('market', socket);
    const wanted = new Set<string>();
    const tellBook = (market: Market, index: 0 | 1) =>
      socket.send({ event_type: 'book', ...describeBook({ market, index, now: world.now() }) });
    const tell = (market: Market) => {
      // Keeps the outcome positions whose tokens are wanted. A client that follows both tokens
      // gets a single change message with two entries, followed by two books.
      const indexes = ([0, 1] as const).filter((index) => wanted.has(market.tokenIds[index]));
      if (indexes.length === 0) return;
      socket.send(describeChange(market, indexes, world.now()));
      for (const index of indexes) tellBook(market, index);
    };
    socket.onClose(venue.onPrice(tell));
    socket.onMessage((message) => {
      if (answerPing(socket, message)) return;
      const wish = v.safeParse(MarketWishSchema, message);
      // A malformed message leaves the existing subscriptions as they were.
      if (!wish.success) return socket.send('INVALID OPERATION');
      for (const id of wish.output.assets_ids) {
        if (wish.output.operation === 'unsubscribe') {
          wanted.delete(id);
          continue;
        }
        // The id is kept even if no market is found for it; the client then merely gets no book at
        // once.
        wanted.add(id);
        const market = venue.findMarket(id)?.market;
        if (market) tellBook(market, market.tokenIds[0] === id ? 0 : 1);
      }
    });
  };

  /** Sends coin prices for topics that start with "crypto_prices". Without a filter it sends all coins. */
  const serveLiveData = (socket: Socket) => {
    count('liveData', socket);
    // Maps each topic to its filter text. Subscribing to a topic again replaces its filter, and an
    // empty text lets all coins through.
    const topics = new Map<string, string>();
    const tell = (coin: TickedCoin) => {
      for (const [topic, filters] of topics) {
        // Topics of other price sources write "btc/usd".
        const symbol = topic === 'crypto_prices' ? `${coin.toLowerCase()}usdt` : `${coin.toLowerCase()}/usd`;
        // The filter is searched as plain text, not parsed: `{"symbol":"btc/usd"}` lets BTC
        // through because it contains "btc/usd". The symbol must be in the notation of its topic.
        if (filters && !filters.toLowerCase().includes(symbol)) continue;
        const now = world.now();
        const payload = { symbol, timestamp: now, value: venue.crypto.priceAt(coin) };
        socket.send({ topic, type: 'update', timestamp: now, payload } satisfies CryptoMessage);
      }
    };
    const tellAll = () => {
      for (const coin of ['BTC', 'ETH', 'SOL'] as const) tell(coin);
    };
    socket.onClose(venue.crypto.onChange(tell));
    // Repeat unchanged prices too, or the client would take the connection for dead.
    socket.onClose(world.every(5_000, tellAll));
    socket.onMessage((message) => {
      if (answerPing(socket, message)) return;
      const wish = v.safeParse(LiveWishSchema, message);
      if (!wish.success) return socket.send({ statusCode: 400, body: { message: 'Invalid request body' } });
      for (const { topic, filters = '' } of wish.output.subscriptions) {
        // Other topics are skipped without an error, so the rest of the message still takes
        // effect.
        if (!topic.startsWith('crypto_prices')) continue;
        if (wish.output.action === 'subscribe') topics.set(topic, filters);
        else topics.delete(topic);
      }
      // Sends current prices at once, so a new subscriber need not wait for a change or the next
      // repeat. After an unsubscribe this reaches the remaining topics only.
      tellAll();
    });
  };

  return {
    open,
    serve(socket: Socket, path: string) {
      const doors: Record<string, (socket: Socket) => void> = {
        '/sports/ws': serveSports,
        '/subscriptions/ws/market': serveMarkets,
        '/live-data': serveLiveData,
      };
      // One trailing slash is dropped, so "/sports/ws/" finds the same handler as "/sports/ws".
      const door = doors[path.replace(/\/$/, '')];
      if (!door) throw new RequestError(404, `Sockets come to ${Object.keys(doors).join(', ')}`);
      door(socket);
    },
  };
}

/**
 * Returns whether the message was a ping, so that callers stop before checking it against a
 * schema, which would reject it. Case and surrounding spaces do not matter.
 */
function answerPing(socket: Socket, message: unknown): boolean {
  const isPing = typeof message === 'string' && message.trim().toUpperCase() === 'PING';
  if (isPing) socket.send('PONG');
  return isPing;
}

function describeGame({ game, slug }: VenueEvent): GameMessage {
  // Callers must pass an event that has a game; `tell` in `serveSports` checks this first.
  const { seed, state } = game!;
  return {
    gameId: Number(seed.id) + 1_000_000,
    leagueAbbreviation: seed.league,
    slug,
    homeTeam: seed.home.toUpperCase(),
    awayTeam: seed.away.toUpperCase(),
    status: state.ended ? 'Final' : state.live ? 'InProgress' : 'Scheduled',
    score: state.score,
    period: state.period,
    elapsed: state.elapsed,
    live: state.live,
    ended: state.ended,
    ...(state.turn && { turn: state.turn }),
    ...(state.endedAt && { finished_timestamp: new Date(state.endedAt).toISOString() }),
  };
}

function describeChange(market: Market, indexes: (0 | 1)[], now: number): PriceChangeMessage {
  return {
    event_type: 'price_change',
    market: market.conditionId,
    timestamp: String(now),
    price_changes: indexes.map((index) => {
      // Takes the first offer of each side as the best one. If there are no asks, `price` falls
      // back to the market's own price and `size` to 0; a missing best bid or ask is reported as a
      // price of 0.
      const [bid, ask] = [market.offers(index, 'bids')[0], market.offers(index, 'asks')[0]];
      return {
        asset_id: market.tokenIds[index],
        price: toText(ask?.price ?? market.priceOf(index)),
        size: String(ask?.shares ?? 0),
        side: 'SELL',
        best_bid: toText(bid?.price ?? 0),
        best_ask: toText(ask?.price ?? 0),
      };
    }),
  };
}
