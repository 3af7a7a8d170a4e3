/*
 * Answers the public order-book questions about the venue's markets from simulated data. A handler
 * looks the market up by token id or condition id, reads its offers, price and tick, and turns
 * price points into dollars only on the way out. Nothing is stored here: each answer is worked out
 * from the venue and the world's clock at the time of the request. An unknown token ends in a 404,
 * except where several prices are asked for at once, which skips it.
 */
import * as v from 'valibot';
import { RequestError } from '../../http';
import type { Surroundings } from '../backend';
import { readInput } from '../readInput';
import type { Route } from '../route';
import { MIN_ORDER_SHARES } from './describeEvent';
import { DOLLAR, type Market } from './Market';
import type { Venue } from './Venue';

/** An order book. The best offer is the last one of each side. */
export type ClobBook = {
  market: string;
  asset_id: string;
  /** In milliseconds. */
  timestamp: string;
  /**
   * Made of the seed id, the outcome's index and the price, so it changes only when the market's
   * price does.
   */
  hash: string;
  bids: { price: string; size: string }[];
  asks: { price: string; size: string }[];
  min_order_size: string;
  tick_size: string;
  neg_risk: boolean;
  last_trade_price: string;
};

/** `fd` is the market's fee; markets without a fee leave it out. */
export type ClobMarketInfo = {
  c: string;
  t: { t: string; o: string }[];
  mts: number;
  mos: number;
  nr: boolean;
  ao: boolean;
  r: null;
  fd?: { r: number; e: number; to: boolean };
};

const QueriesSchema = v.array(v.object({ token_id: v.string(), side: v.optional(v.picklist(['BUY', 'SELL'])) }));

const HOUR = 3_600;
const INTERVALS: Record<string, number> = {
  '1h': HOUR,
  '6h': 6 * HOUR,
  '1d': 24 * HOUR,
  '1w': 7 * 24 * HOUR,
  '1m': 30 * 24 * HOUR,
  max: 90 * 24 * HOUR,
  all: 90 * 24 * HOUR,
};
/**
 * Limits the length of a price history by widening the step between its points.
 */
const MOST_POINTS = 2_000;

/** The public routes of the order-book service. */
export function createBookRoutes(world: Surroundings, venue: Venue): Record<string, Route> {
  // Markets are also looked up by condition id, so a found market doesn't prove that the id was a
  // token. The index decides: it is -1 for an unknown market and for an id that isn't among the
  // market's tokens, and both end in the 404.
  const find = (tokenId: string | undefined) => {
    const found = venue.findMarket(tokenId ?? '');
    const index = found?.market.tokenIds.indexOf(tokenId!) ?? -1;
    if (!found || index === -1) throw new RequestError(404, 'No orderbook exists for the requested token id');
    return { ...found, index: index as 0 | 1 };
  };
  // A market with a winner has no book any more, while routes that use `find` directly still
  // answer for it.
  const book = (tokenId: string | undefined) => {
    const { market, index } = find(tokenId);
    if (market.winner !== undefined) throw new RequestError(404, 'No orderbook exists for the requested token id');
    return describeBook({ market, index, now: world.now() });
  };
  // Offers come best first, so the first one is the best price. An empty side gives undefined,
  // which GET /price answers as '0' and POST /prices leaves out.
  const quote = (tokenId: string | undefined, side: 'BUY' | 'SELL') => {
    const { market, index } = find(tokenId);
    const best = market.offers(index, side === 'BUY' ? 'bids' : 'asks')[0];
    return best && toText(best.price);
  };
  const middle = (tokenId: string | undefined) => {
    const { market, index } = find(tokenId);
    return toText(market.priceOf(index));
  };
  const readQueries = (body: unknown) => readInput(QueriesSchema, body);
  const findByCondition = (id: string | undefined) => {
    const found = venue.findMarket(id ?? '');
    // The lookup could also have matched a token id, so the condition id itself is compared, with
    // the given one in lower case.
    if (found?.market.conditionId !== id?.toLowerCase()) throw new RequestError(404, 'market not found');
    return found!;
  };

  return {
    'GET /ok': () => ({ body: '"OK"', headers: { 'content-type': 'application/json' } }),
    'GET /time': () => ({
      body: String(Math.floor(world.now() / 1000)),
      headers: { 'content-type': 'application/json' },
    }),
    'GET /version': () => ({ body: { version: 2 } }),
    'GET /book': ({ query }) => ({ body: book(query.token_id) }),
    'POST /books': ({ body }) => ({ body: readQueries(body).map(({ token_id }) => book(token_id)) }),
    'GET /price': ({ query }) => ({
      body: { price: quote(query.token_id, query.side === 'SELL' ? 'SELL' : 'BUY') ?? '0' },
    }),
    /** The side BUY means the best bid, SELL the best ask. */
    'POST /prices': ({ body }) => {
      const prices: Record<string, Partial<Record<'BUY' | 'SELL', string>>> = {};
      for (const { token_id, side = 'BUY' } of readQueries(body)) {
        if (!venue.findMarket(token_id)) continue;
        const price = quote(token_id, side);
        // Merges with an earlier query for the same token, so asking for both sides gives one
        // object such as { BUY: '0.4', SELL: '0.42' }. A side without offers adds no key, but the
        // token keeps its entry.
        prices[token_id] = { ...prices[token_id], ...(price && { [side]: price }) };
      }
      return { body: prices };
    },
    'GET /midpoint': ({ query }) => ({ body: { mid: middle(query.token_id) } }),
    'GET /spread': ({ query }) => ({ body: { spread: toText(2 * find(query.token_id).market.tick) } }),
    'GET /last-trade-price': ({ query }) => ({ body: { price: middle(query.token_id), side: 'BUY' } }),
    'GET /tick-size': ({ query }) => ({ body: { minimum_tick_size: find(query.token_id).market.tick / DOLLAR } }),
    'GET /neg-risk': ({ query }) => ({ body: { neg_risk: find(query.token_id).market.isNegRisk } }),
    'GET /fee-rate': ({ query }) => ({ body: { base_fee: find(query.token_id) && 0 } }),
    'GET /fees/builder-fees/:code': () => ({
      body: { builder_maker_fee_rate_bps: 0, builder_taker_fee_rate_bps: 0 },
    }),
    'GET /clob-markets/:id': ({ values: [id] }) => ({ body: describeInfo(findByCondition(id).market) }),
    'GET /markets-by-token/:token': ({ values: [token] }) => {
      const { market } = find(token);
      const [primary_token_id, secondary_token_id] = market.tokenIds;
      return { body: { condition_id: market.conditionId, primary_token_id, secondary_token_id } };
    },
    /** `market` is a token id. Times are in seconds, `fidelity` in minutes. */
    'GET /prices-history': ({ query }) => {
      const { market, index } = find(query.market);
      const now = Math.floor(world.now() / 1000);
      // A known interval wins over startTs and endTs. A missing or unknown one gives undefined,
      // and then both times are required.
      const length = INTERVALS[query.interval ?? ''];
      if (length === undefined && !(query.startTs && query.endTs)) {
        throw new RequestError(400, "the query param 'interval' or both 'startTs' and 'endTs' are needed");
      }
      // A given end is cut off at the present, so no future prices are made up.
      const end = length === undefined ? Math.min(Number(query.endTs), now) : now;
      const start = length === undefined ? Number(query.startTs) : now - length;
      // The step is in seconds and at least a minute. For `max`, 7,776,000 s / 2,000 = 3,888 s is
      // more than the default 10 minutes and replaces it.
      const step = Math.max(Number(query.fidelity ?? 10) * 60, (end - start) / MOST_POINTS, 60);
      const history: { t: number; p: number }[] = [];
      // Walks back from the end, so the newest point lies exactly on it, and puts older points in
      // front to keep the list in ascending order. An hour at the default step gives 7 points,
      // both ends included.
      for (let t = end; t >= start; t -= step) {
        history.unshift({ t: Math.round(t), p: priceBefore({ market, index, seconds: now - t }) });
      }
      return { body: { history } };
    },
  };
}

export function describeBook({ market, index, now }: { market: Market; index: 0 | 1; now: number }): ClobBook {
  // `reverse` works in place, which is harmless to the market's offers because `map` has already
  // made a new array.
  const levels = (side: 'asks' | 'bids') =>
    market
      .offers(index, side)
      .map(({ price, shares }) => ({ price: toText(price), size: String(shares) }))
      .reverse();
  return {
    market: market.conditionId,
    asset_id: market.tokenIds[index],
    timestamp: String(now),
    hash: `${market.seed.id}-${index}-${market.price}`,
    bids: levels('bids'),
    asks: levels('asks'),
    min_order_size: String(MIN_ORDER_SHARES),
    tick_size: toText(market.tick),
    neg_risk: market.isNegRisk,
    last_trade_price: toText(market.priceOf(index)),
  };
}

function describeInfo(market: Market): ClobMarketInfo {
  const { fee } = market.seed;
  return {
    c: market.conditionId,
    t: market.tokenIds.map((t, index) => ({ t, o: market.outcomes[index]! })),
    mts: market.tick / DOLLAR,
    mos: MIN_ORDER_SHARES,
    nr: market.isNegRisk,
    ao: market.winner === undefined,
    r: null,
    ...(fee && { fd: { r: fee.rate, e: fee.exponent, to: true } }),
  };
}

/** A simulated past price: it swings around today's, more widely the older it is, and is the same in every run. */
function priceBefore({ market, index, seconds }: { market: Market; index: 0 | 1; seconds: number }): number {
  const hours = seconds / HOUR;
  // Six hex digits of the condition id shift the wave, so markets don't all move in step.
  const phase = Number.parseInt(market.conditionId.slice(2, 8), 16);
  const swing =
    Math.min(hours / 400, 0.2) * Math.sin(hours / 9 + phase) + Math.min(hours / 200, 0.02) * Math.sin(hours);
  const first = Math.min(Math.max(market.priceOf(0) / DOLLAR + swing, 0.001), 0.999);
  // The present price skips the limits of 0.001 and 0.999, so a price of exactly 0 or 1 stays as
  // it is.
  const price = seconds <= 0 ? market.priceOf(0) / DOLLAR : first;
  // Only the first outcome is simulated and the second is its complement: 0.55 for one gives 0.45
  // for the other, so each pair adds up to 1.
  return Math.round((index === 0 ? price : 1 - price) * 1_000) / 1_000;
}

export const toText = (points: number) => String(points / DOLLAR);
