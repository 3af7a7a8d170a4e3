/*
 * Assembles a simulated predictions venue from its parts and routes requests to them. The first
 * segment of a path picks the service, which then sees the rest of the path. One `Venue` is shared
 * by the order desk, chain desk, ledger, sockets and routes, so a change made by a command shows
 * up in all of them. Scenarios wrap or replace the normal routing, and commands change state such
 * as prices, results, balances and the region block.
 */
import * as v from 'valibot';
import type { Address } from 'viem';
import { parseUnits } from 'viem/utils';
import { POLYGON, polymarketContracts } from '../../chain/polymarketContracts';
import { RequestError } from '../../http';
import { testWallets } from '../../wallets';
import { type Backend, type BackendRequest, command, notFound, type Respond, type Surroundings } from '../backend';
import { drawMark } from '../icons/drawMark';
import { endpoints } from '../route';
import { createAccountData } from './accountData';
import { createBookRoutes } from './books';
import { readCoin } from './CryptoTicker';
import { createChainDesk } from './createChainDesk';
import { createOrderDesk } from './createOrderDesk';
import { createRelayer } from './createRelayer';
import { describeEvent } from './describeEvent';
import { Ledger } from './Ledger';
import { createMarketData } from './marketData';
import { AddressSchema } from './schemas';
import { createSockets } from './sockets';
import { isClosed, Venue } from './Venue';

const DAY_MS = 86_400_000;
/** This event is resolved as "Yes". */
const PAST_EVENT = '20801';
const PAST_HASH = `0x${'0a'.repeat(32)}` as const;

/** The predictions venue. Each of its services has its own path: /gamma, /clob and so on. */
export function createPolymarket(world: Surroundings) {
  const venue = new Venue(world);
  const picturesUrl = `${world.worldUrl}/polymarket/pictures`;
  const orderDesk = createOrderDesk(world, venue);
  const relayer = createRelayer(world, orderDesk);
  const chainDesk = createChainDesk(world, venue);
  const ledger = new Ledger(world, venue);
  const sockets = createSockets(world, venue);
  const accountData = createAccountData(venue, ledger, picturesUrl);
  let isBlocked = false;
  let country: string | undefined;

  // Amounts are dollars as text, with six decimals on the chain: `500` mints 500,000,000 units.
  const pay = async (wallet: Address, dollars: string, token: Address = polymarketContracts.pusd) =>
    world.chain(POLYGON).mint({ token, to: wallet, amount: parseUnits(dollars, 6) });
  // Fund the ready wallet with the first request about an account: funding starts a chain.
  let isFundedPaid = !world.isLively;
  // The flag is set before minting starts, so requests that arrive meanwhile don't pay again. The
  // payment isn't awaited and a failure is just logged, without another try. In a world that isn't
  // lively the flag starts out true and nothing is paid.
  const payFundedWallet = () => {
    if (isFundedPaid) return;
    isFundedPaid = true;
    pay(testWallets.funded.addresses[0], '500').catch(console.error);
  };

  const services: Record<string, Respond> = {
    gamma: createMarketData(venue, picturesUrl),
    clob: endpoints({ ...createBookRoutes(world, venue), ...orderDesk.routes }),
    // Settling is awaited, so the account data is read after it has finished; if settling fails,
    // the request fails too.
    data: async (request) => {
      payFundedWallet();
      venue.list();
      await chainDesk.settleReports();
      return accountData(request);
    },
    relayer: relayer.serve,
    /** The wallet's orders and relayed transactions go through this proxy. */
    'relayer-proxy': relayer.serveProxy,
    // A country that was set wins in either state; otherwise a blocked region reports US and an
    // open one PT.
    geoblock: () => ({
      body: { blocked: isBlocked, ip: '203.0.113.7', country: country ?? (isBlocked ? 'US' : 'PT'), region: '' },
    }),
    /** A coin's price at the start of a series' interval, and at its end once that has passed. */
    'crypto-price': ({ query }) => {
      const coin = readCoin(query.symbol);
      // Missing times parse to NaN. For the start that is refused below, whereas a missing end
      // compares as not yet passed, so the interval stays incomplete and has no closing price.
      const [start, end] = [Date.parse(query.eventStartTime ?? ''), Date.parse(query.endDate ?? '')];
      if (!coin || Number.isNaN(start)) throw new RequestError(400, 'symbol and eventStartTime are needed');
      const completed = end <= world.now();
      // Prices that lie in the simulated future are null: before the start both are, and during
      // the interval only the closing one is.
      return {
        body: {
          openPrice: start <= world.now() ? venue.crypto.priceAt(coin, start) : null,
          closePrice: completed ? venue.crypto.priceAt(coin, end) : null,
          timestamp: world.now(),
          completed,
        },
      };
    },
    /** This service sends a market's three lists as arrays, the others send them as JSON texts. */
    carousel: () => {
      const open = venue.list().filter((event) => !event.parentId && !event.series && !isClosed(event));
      // Sorting works in place, but on the new array that `filter` returned, so the venue's own
      // order stays as it is.
      const shown = open.sort((one, other) => other.volume - one.volume).slice(0, 8);
      // The outer id is the position in the carousel, from 1, and not the id of the event.
      return { body: shown.map((event, index) => ({ id: String(index + 1), event: withLists(event) })) };
    },
    site: ({ path }) => {
      // The slug is encoded before comparing because the request's path arrives encoded. An
      // unknown path still gets a page, with a general title.
      const event = venue.list().find(({ slug }) => path === `/event/${encodeURIComponent(slug)}`);
      const title = event?.title ?? 'The venue';
      return {
        headers: { 'content-type': 'text/html; charset=utf-8' },
        body: `<!doctype html><title>${title}</title><h1>${title}</h1><p>On the site of the venue.`,
      };
    },
    terms: () => ({
      headers: { 'content-type': 'text/html; charset=utf-8' },
      body: '<!doctype html><title>Terms of the venue</title><h1>Terms of the venue</h1><p>Bet only what you can lose.',
    }),
    help: () => ({
      headers: { 'content-type': 'text/html; charset=utf-8' },
      body: '<!doctype html><title>How markets are decided</title><h1>How markets are decided</h1><p>By what their rules say, once it is known.',
    }),
    pictures: ({ path }) => {
      // Accepts one segment of word characters, dots and dashes: `/btc.png` gives `btc`, drawn as
      // `BTC`. Anything with a further slash is not found.
      const name = /^\/([\w.-]+)\.png$/.exec(path)?.[1];
      return name ? { headers: { 'content-type': 'image/png' }, body: drawMark(name.toUpperCase()) } : notFound;
    },
  };
  // Used by the carousel above, which runs on a request and thus after this constant has been set.
  const withLists = (event: Parameters<typeof describeEvent>[0]) => {
    const described = describeEvent(event, picturesUrl);
    const markets = described.markets.map((market) => ({
      ...market,
      outcomes: JSON.parse(market.outcomes),
      outcomePrices: JSON.parse(market.outcomePrices),
      clobTokenIds: JSON.parse(market.clobTokenIds),
    }));
    // The parsed markets come last so that they replace those with JSON texts.
    return { ...described, markets };
  };

  const serve = (request: BackendRequest) => {
    const { service, path } = readPath(request.path);
    // Blocking stops new orders alone; reading, and requests with other methods or paths, still go
    // through.
    if (isBlocked && request.method === 'POST' && path === '/order') {
      return { status: 403, body: { error: 'Trading restricted in your region' } };
    }
    // `hasOwn` keeps names that every object inherits, such as `constructor`, from being taken for
    // a service. The service gets the path without its own prefix.
    return Object.hasOwn(services, service) ? services[service]!({ ...request, path }) : notFound;
  };
  // Throws for an unknown id, so the commands below can use the result without testing it.
  const find = (id: string) => {
    const found = venue.findMarket(id);
    if (!found) throw new RequestError(400, `There is no market ${id}`);
    return found;
  };

  return {
    scenarios: {
      normal: serve,
      /** Matches orders three seconds after the answer. */
      delayed: serve,
      /** The relayer refuses every transaction, because the wallet is busy. */
      'wallet-busy': serve,
      /** Lists no events. */
      empty: (request) => {
        // Each kind of list has its own empty shape.
        const { service, path } = readPath(request.path);
        if (service === 'data' || service === 'carousel' || path.endsWith('/related-tags/tags')) return { body: [] };
        if (path === '/public-search') return { body: { events: [], pagination: { hasMore: false, totalResults: 0 } } };
        if (path === '/events/keyset') return { body: { events: [] } };
        // Has to come after the test for `/events/keyset`, which starts the same way and would
        // otherwise be not found. What isn't a list of events is served as usual.
        return path.startsWith('/events/') ? notFound : serve(request);
      },
      // Every path gets this answer, with a text and a number under names where clients look for
      // lists, to show how they cope with a malformed reply.
      wrong: () => ({ body: { events: 'none', history: 7 } }),
    },
    onSocket: (socket, { path }) => sockets.serve(socket, path),
    /** Open events with a single market, those with the highest volume first. */
    listOpenEventIds: () =>
      venue
        .list()
        .filter((event) => !event.parentId && !event.series && event.markets.length === 1 && !isClosed(event))
        .sort((one, other) => other.volume - one.volume)
        .map(({ id }) => id),
    commands: {
      /** Sets the price of the first outcome. Here and below, `market` is a condition id or a token id. */
      setPrice: command({
        input: v.object({ market: v.string(), price: v.pipe(v.number(), v.gtValue(0), v.ltValue(1)) }),
        // The schema excludes 0 and 1 themselves.
        run: ({ market, price }) => venue.setPrice(find(market).market, price),
      }),
      crowd: command({
        input: v.object({ count: v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(1_000)) }),
        run: ({ count }) => venue.crowd(count),
      }),
      stir: command({ input: v.object({ count: v.number() }), run: ({ count }) => venue.stir(count) }),
      setCoinPrice: command({
        input: v.object({ symbol: v.string(), dollars: v.pipe(v.number(), v.gtValue(0)) }),
        run({ symbol, dollars }) {
          const coin = readCoin(symbol);
          if (!coin) throw new RequestError(400, `No series follows ${symbol}`);
          venue.crypto.set(coin, dollars);
        },
        button: { label: 'Set a coin’s price for up or down', example: { symbol: 'BTC', dollars: 61_000 } },
      }),
      /** Resolves a market. Without the report to the chain, winning shares can't be redeemed. */
      resolve: command({
        input: v.object({ market: v.string(), winner: v.picklist([0, 1]), isReported: v.optional(v.boolean(), true) }),
        async run({ market: id, winner, isReported }) {
          const { market } = find(id);
          // Winner 0 is a valid result, hence the comparison with undefined. A second resolution
          // is refused and leaves the first one in place.
          if (market.winner !== undefined) throw new RequestError(400, 'That is resolved already');
          // Has to come before settling, which would otherwise report this result along with the
          // rest.
          if (!isReported) chainDesk.withholdReport(market.conditionId);
          venue.resolve(market, winner);
          // Awaited so that the command ends once the reports are settled, and a failure reaches
          // the caller.
          await chainDesk.settleReports();
        },
        button: { label: 'Resolve a prediction market', example: { market: '0x…', winner: 0 } },
      }),
      setGame: command({
        input: v.object({
          event: v.string(),
          score: v.optional(v.string()),
          period: v.optional(v.string()),
          elapsed: v.optional(v.string()),
          turn: v.optional(v.string()),
          live: v.optional(v.boolean()),
          ended: v.optional(v.boolean()),
        }),
        // Fields left out of the input are absent from `change`, so a call can pass a new score
        // without naming the period or the clock.
        run({ event: id, ...change }) {
          const event = venue.find(id);
          if (!event?.game) throw new RequestError(400, `There is no game ${id}`);
          venue.setGame(event, change);
        },
        button: { label: 'Set the score of a game', example: { event: '30001', score: '21-17' } },
      }),
      /** Limits the book to so many shares on each side, 0 for none; without a number it is as deep as usual. */
      thinBook: command({
        input: v.object({ market: v.string(), shares: v.optional(v.pipe(v.number(), v.minValue(0))) }),
        run({ market: id, shares }) {
          const { market } = find(id);
          // Undefined lifts the limit, while 0 empties the book, so the two mustn't be merged. The
          // limit is set before `tellPrice`, so that what it sends can already reflect the new
          // depth.
          market.offeredShares = shares;
          venue.tellPrice(market);
        },
      }),
      /** Credits pUSD, the venue's currency, or with `usdce` its former one. */
      credit: command({
        input: v.object({ wallet: AddressSchema, dollars: v.string(), usdce: v.optional(v.boolean()) }),
        // Passing undefined makes `pay` fall back to its default token, pUSD.
        run: ({ wallet, dollars, usdce }) => pay(wallet, dollars, usdce ? polymarketContracts.usdce : undefined),
        button: { label: 'Credit a wallet for predictions', example: { wallet: '0x…', dollars: '100' } },
      }),
      /** Creates a long-time user with a wallet of the older kind that holds USDC.e, and returns its address. */
      makeSafeUser: command({
        input: v.object({ owner: AddressSchema, dollars: v.string() }),
        async run({ owner, dollars }) {
          // The owner is adopted first because the payment and the history below belong to the
          // resulting wallet and not to the owner's address.
          const safe = await chainDesk.adopt(owner);
          await pay(safe, dollars, polymarketContracts.usdce);
          const { markets } = venue.find(PAST_EVENT)!;
          // Shares have six decimals like dollars, so this is 10 shares. They were bought for 6
          // dollars, 0.60 each, and redeemed for 10, a gain of 4. The event is looked up by a
          // fixed id and has to exist with at least one market.
          const past = { wallet: safe, market: markets[0]!, index: 0, shares: 10_000_000n, hash: PAST_HASH } as const;
          // The purchase lies 40 days back and the redemption 20, so both are past and in the
          // right order.
          const at = world.now() - 40 * DAY_MS;
          ledger.note({ ...past, at, type: 'TRADE', side: 'BUY', dollars: 6_000_000n });
          ledger.note({ ...past, at: at + 20 * DAY_MS, type: 'REDEEM', dollars: 10_000_000n });
          return safe;
        },
        button: { label: 'Make an owner an old user of predictions', example: { owner: '0x…', dollars: '50' } },
      }),
      /** Makes positions and activity lag behind by `seconds`. */
      letPositionsLag: command({
        input: v.object({ seconds: v.pipe(v.number(), v.minValue(0)) }),
        run({ seconds }) {
          // The ledger counts in milliseconds: 5 seconds become 5,000.
          ledger.lagMs = seconds * 1000;
        },
      }),
      /** Switches to the beacon factory, which gives new deposit wallets other addresses. */
      useBeacon: command({
        input: v.object({ isUsed: v.boolean() }),
        run: ({ isUsed }) => chainDesk.useBeacon(isUsed),
      }),
      countSockets: command({ input: v.object({}), run: () => sockets.open }),
      blockRegion: command({
        input: v.object({ isBlocked: v.boolean(), country: v.optional(v.string()) }),
        run(wish) {
          // Both variables are replaced at once, so leaving out the country clears an earlier one.
          // The parentheses are needed, since a line starting with a brace would be read as a
          // block.
          ({ isBlocked, country } = wish);
        },
        button: { label: 'Block the region for predictions', example: { isBlocked: true } },
      }),
    },
    notes: () => ({ 'The market of the newest bet': orderDesk.newestMarket()?.conditionId ?? 'none' }),
  } satisfies Backend;
}

function readPath(path: string): { service: string; path: string } {
  // `/clob/order` gives `clob` and `/order`; `/gamma` alone gives the path `/`. Text without a
  // leading slash doesn't match and gives an empty service name, which `serve` answers with not
  // found.
  const [, service = '', rest = ''] = /^\/([^/]*)(.*)$/.exec(path) ?? [];
  return { service, path: rest || '/' };
}
