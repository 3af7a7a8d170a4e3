/*
 * Answers price requests for a simulated API with spot prices, market data, histories and candles.
 * Most scenarios share the handlers in answerFrom and differ only in the lookup that turns an
 * asset id into a market; `wrong` replaces the handlers with malformed bodies. Once a market is
 * found, the generators in ./markets compute the numbers from its present price, an age and a
 * currency rate, so no history is stored. The price table of an instance is its one changing
 * state: setPrice writes it and later lookups read it.
 */
import { API_PATHS } from '@nembra/api-platform-client';
import * as v from 'valibot';
import { dollarPrices } from '../../chain/dollarPrices';
import { findSymbol } from '../../chain/findSymbol';
import { type Answer, type Backend, type BackendRequest, command, notFound, type Surroundings } from '../backend';
import { readList, route } from '../route';
import {
  CANDLE_MS,
  candleAt,
  DAY_MS,
  dollarRates,
  findMarket,
  HOUR_MS,
  type Market,
  priceBefore,
  toMarketData,
} from './markets';

const UNITS_MS: Record<string, number> = { h: HOUR_MS, d: DAY_MS, w: 7 * DAY_MS, m: 30 * DAY_MS, y: 365 * DAY_MS };
const LONGEST_PERIOD_MS = 5 * 365 * DAY_MS;
const STEPS = 144;
const CANDLES = 300;

const unknownCurrency: Answer = { status: 400, body: { error: 'Unknown currency' } };

/** The price API: spot prices, market data and price histories. */
export function createPrices(world: Surroundings) {
  // A copy for this instance, so setPrice leaves the imported defaults alone.
  const prices: Record<string, number> = { ...dollarPrices };
  const marketOf = (assetId: string) => findMarket(assetId, prices);
  // Ids with /slip44: keep their listed price, while other ids skip the symbol lookup and get a
  // made-up one. In `everything`, an id ending in 00ff costs (1 + 255) / 1000 = 0.256 dollars.
  const pricingTokens = (priceOf: (assetId: string) => number) =>
    answerFrom(world, (assetId) =>
      assetId.includes('/slip44:') ? marketOf(assetId) : { id: assetId, price: priceOf(assetId), swing: 1 },
    );
  return {
    scenarios: {
      normal: answerFrom(world, marketOf),
      empty: answerFrom(world, () => undefined),
      wrong: route(API_PATHS.prices, {
        v3SpotPrices: ({ query }) => ({
          body: Object.fromEntries(readList(query.assetIds).map((assetId) => [assetId, { price: 'a lot' }])),
        }),
        v1Historical: () => ({ body: { prices: [['yesterday', null]] } }),
        v3Historical: () => ({ body: { prices: [['yesterday', null]] } }),
        v3Candles: () => ({ body: { candles: [{ time: 'now', open: 'much' }] } }),
      }),
      /** Prices rise and fall all the time. */
      moving: answerFrom(world, (assetId) => {
        const market = marketOf(assetId);
        // The sine moves the price by at most 1%, in a cycle of about 314 seconds; a swing of
        // 0.002 shrinks that to 0.002%. Past prices are multiples of this price, so the history
        // moves along.
        return (
          market && { ...market, price: market.price * (1 + 0.01 * market.swing * Math.sin(world.now() / 50_000)) }
        );
      }),
      /** Every token has a price, newly deployed ones included. */
      everything: pricingTokens((assetId) => (1 + (Number.parseInt(assetId.slice(-4), 16) || 0)) / 1000),
      /** Every token has a tiny price. */
      tiny: pricingTokens(() => 0.0000000012),
    },
    commands: {
      setPrice: command({
        input: v.object({ symbol: v.string(), dollars: v.pipe(v.number(), v.gtValue(0)) }),
        run({ symbol, dollars }) {
          // Rescales the whole history too. The input must exceed 0 because findMarket takes 0 for
          // no price.
          prices[symbol] = dollars;
        },
        button: { label: 'Set the price', example: { symbol: 'ETH', dollars: 3000 } },
      }),
    },
    /** The candle of the current interval. The gateway pushes it. */
    presentCandle(assetId: string, interval: string, currency: string) {
      const [market, lengthMs, rate] = [marketOf(assetId), CANDLE_MS[interval], dollarRates[currency]];
      if (!market || !lengthMs || !rate) return undefined;
      const now = world.now();
      // Rounds down to a multiple of the length: for 5m and a clock at 1,000,000 the candle starts
      // at 900,000. v3Candles rounds the same way, so both give the current candle the same time.
      return candleAt(market, { time: now - (now % lengthMs), lengthMs, now, rate });
    },
    /** The dollar price of one unit, for stand-ins that make quotes. */
    dollarsOf: (assetId: string) => marketOf(assetId)?.price,
    /** An asset's market data in dollars, for stand-ins that rank assets. */
    marketOf,
    symbolOf: findSymbol,
  } satisfies Backend;
}

function answerFrom(world: Surroundings, find: (assetId: string) => Market | undefined) {
  return route(API_PATHS.prices, {
    v3SpotPrices({ query: { assetIds, vsCurrency = 'usd', includeMarketData } }) {
      const rate = dollarRates[vsCurrency.toLowerCase()];
      if (!rate) return unknownCurrency;
      // An asset without a market stays in the answer as null, so it does not fail the others in
      // the list.
      const describe = (market: Market | undefined) => {
        if (!market) return null;
        return includeMarketData === 'false' ? { price: market.price * rate } : toMarketData(market, rate);
      };
      return { body: Object.fromEntries(readList(assetIds).map((assetId) => [assetId, describe(find(assetId))])) };
    },
    v1Historical: ({ values: [chainId, address], query }) =>
      toHistory(find(`eip155:${chainId}/erc20:${address}`), query, world.now()),
    v3Historical: ({ values, query }) => toHistory(find(values.join('/')), query, world.now()),
    v3Candles({ values, query: { vsCurrency = 'usd', interval = '' } }) {
      const [market, lengthMs, rate] = [find(values.join('/')), CANDLE_MS[interval], dollarRates[vsCurrency]];
      // An unknown or absent interval gets this answer too, before the asset is considered.
      if (!rate || !lengthMs) return unknownCurrency;
      if (!market) return notFound;
      // One clock reading serves the whole list. Ages count from it, so the close of a candle
      // equals the open of the next.
      const now = world.now();
      const last = now - (now % lengthMs);
      // Oldest first: index 0 lies 299 lengths before `last`, and index 299 is the unfinished
      // candle itself.
      const times = Array.from({ length: CANDLES }, (_, index) => last - (CANDLES - 1 - index) * lengthMs);
      return { body: { candles: times.map((time) => candleAt(market, { time, lengthMs, now, rate })) } };
    },
  });
}

function toHistory(market: Market | undefined, query: BackendRequest['query'], now: number): Answer {
  const rate = dollarRates[(query.vsCurrency ?? 'usd').toLowerCase()];
  if (!rate) return unknownCurrency;
  if (!market) return notFound;
  const [, count, unit = ''] = /^(\d+)([hdwmy])$/.exec(query.timePeriod ?? '7d') ?? [];
  const to = Number(query.to) || now;
  // An explicit start wins over timePeriod. A period that does not match the pattern makes the
  // product NaN, and a count of 0 makes it 0; both fall back to five years.
  const from = Number(query.from) || to - (Number(count) * (UNITS_MS[unit] ?? 0) || LONGEST_PERIOD_MS);
  // Both ends are included, which makes 145 points. The default 7d puts them 70 minutes apart.
  const times = Array.from({ length: STEPS + 1 }, (_, step) => Math.round(from + ((to - from) * step) / STEPS));
  return { body: { prices: times.map((time) => [time, priceBefore(market, now - time) * rate]) } };
}
