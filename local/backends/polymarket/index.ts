import * as v from 'valibot';
import { RequestError } from '../../http';
import { type Backend, type BackendRequest, command, notFound, type Respond, type Surroundings } from '../backend';
import { drawMark } from '../icons/drawMark';
import { endpoints } from '../route';
import { createBookRoutes } from './books';
import { readCoin } from './CryptoTicker';
import { describeEvent } from './describeEvent';
import { createMarketData } from './marketData';
import { isClosed, Venue } from './Venue';

/** A venue for predictions. Each of its services has a folder: /gamma, /clob and so on. */
export function createPolymarket(world: Surroundings) {
  const venue = new Venue(world);
  const picturesUrl = `${world.worldUrl}/polymarket/pictures`;
  let isBlocked = false;

  const services: Record<string, Respond> = {
    gamma: createMarketData(venue, picturesUrl),
    clob: endpoints(createBookRoutes(world, venue)),
    geoblock: () => ({ body: { blocked: isBlocked, ip: '203.0.113.7', country: isBlocked ? 'US' : 'PT', region: '' } }),
    /** What a coin cost when a stretch of a series began, and at its end once that is over. */
    'crypto-price': ({ query }) => {
      const coin = readCoin(query.symbol);
      const [start, end] = [Date.parse(query.eventStartTime ?? ''), Date.parse(query.endDate ?? '')];
      if (!coin || Number.isNaN(start)) throw new RequestError(400, 'symbol and eventStartTime are needed');
      const completed = end <= world.now();
      return {
        body: {
          openPrice: start <= world.now() ? venue.crypto.priceAt(coin, start) : null,
          closePrice: completed ? venue.crypto.priceAt(coin, end) : null,
          timestamp: world.now(),
          completed,
        },
      };
    },
    /** Here the three lists of a market are lists, not texts. */
    carousel: () => {
      const open = venue.list().filter((event) => !event.parentId && !event.series && !isClosed(event));
      const shown = open.sort((one, other) => other.volume - one.volume).slice(0, 8);
      return { body: shown.map((event, index) => ({ id: String(index + 1), event: withLists(event) })) };
    },
    pictures: ({ path }) => {
      const name = /^\/([\w.-]+)\.png$/.exec(path)?.[1];
      return name ? { headers: { 'content-type': 'image/png' }, body: drawMark(name.toUpperCase()) } : notFound;
    },
  };
  const withLists = (event: Parameters<typeof describeEvent>[0]) => {
    const described = describeEvent(event, picturesUrl);
    const markets = described.markets.map((market) => ({
      ...market,
      outcomes: JSON.parse(market.outcomes),
      outcomePrices: JSON.parse(market.outcomePrices),
      clobTokenIds: JSON.parse(market.clobTokenIds),
    }));
    return { ...described, markets };
  };

  const serve = (request: BackendRequest) => {
    const { service, path } = readPath(request.path);
    return Object.hasOwn(services, service) ? services[service]!({ ...request, path }) : notFound;
  };
  const find = (id: string) => {
    const found = venue.findMarket(id);
    if (!found) throw new RequestError(400, `There is no market ${id}`);
    return found;
  };

  return {
    scenarios: {
      normal: serve,
      /** A venue without events. */
      empty: (request) => {
        const { service, path } = readPath(request.path);
        if (service === 'gamma' && path === '/events/keyset') return { body: { events: [] } };
        if (service === 'gamma' && path === '/public-search') return { body: { events: [] } };
        return service === 'geoblock' ? serve(request) : { body: [] };
      },
      wrong: () => ({ body: { events: 'none', history: 7 } }),
    },
    commands: {
      /** `market` is a condition or a token, here and below; the price is that of its first outcome. */
      setPrice: command({
        input: v.object({ market: v.string(), price: v.pipe(v.number(), v.gtValue(0), v.ltValue(1)) }),
        run: ({ market, price }) => venue.setPrice(find(market).market, price),
      }),
      setCoinPrice: command({
        input: v.object({ symbol: v.string(), dollars: v.pipe(v.number(), v.gtValue(0)) }),
        run({ symbol, dollars }) {
          const coin = readCoin(symbol);
          if (!coin) throw new RequestError(400, `No series follows ${symbol}`);
          venue.crypto.set(coin, dollars);
        },
        button: { label: 'Set a coin’s price for up or down', example: { symbol: 'BTC', dollars: 61_000 } },
      }),
      /** The outcome with this index comes true. */
      resolve: command({
        input: v.object({ market: v.string(), winner: v.picklist([0, 1]) }),
        run: ({ market, winner }) => venue.resolve(find(market).market, winner),
        button: { label: 'Resolve a prediction market', example: { market: '0x…', winner: 0 } },
      }),
      setGame: command({
        input: v.object({
          event: v.string(),
          score: v.optional(v.string()),
          period: v.optional(v.string()),
          elapsed: v.optional(v.string()),
          live: v.optional(v.boolean()),
          ended: v.optional(v.boolean()),
        }),
        run({ event: id, ...change }) {
          const event = venue.find(id);
          if (!event?.game) throw new RequestError(400, `There is no game ${id}`);
          venue.setGame(event, change);
        },
        button: { label: 'Set the score of a game', example: { event: '30001', score: '21-17' } },
      }),
      /** Leaves so many shares a side, 0 for none; without a number there are as many as usual. */
      thinBook: command({
        input: v.object({ market: v.string(), shares: v.optional(v.pipe(v.number(), v.minValue(0))) }),
        run({ market: id, shares }) {
          const { market } = find(id);
          market.offeredShares = shares;
          venue.tellPrice(market);
        },
      }),
      blockRegion: command({
        input: v.object({ isBlocked: v.boolean() }),
        run(wish) {
          isBlocked = wish.isBlocked;
        },
        button: { label: 'Block the region for predictions', example: { isBlocked: true } },
      }),
    },
  } satisfies Backend;
}

function readPath(path: string): { service: string; path: string } {
  const [, service = '', rest = ''] = /^\/([^/]*)(.*)$/.exec(path) ?? [];
  return { service, path: rest || '/' };
}
