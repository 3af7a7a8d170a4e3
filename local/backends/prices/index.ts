import { API_PATHS } from '@nembra/api-platform-client';
import { type Answer, type Backend, type BackendRequest, notFound } from '../backend';
import { readList, route } from '../route';
import { DAY_MS, dollarRates, findMarket, HOUR_MS, type Market, priceBefore, toMarketData } from './markets';

const UNITS_MS: Record<string, number> = { h: HOUR_MS, d: DAY_MS, w: 7 * DAY_MS, m: 30 * DAY_MS, y: 365 * DAY_MS };
const LONGEST_PERIOD_MS = 5 * 365 * DAY_MS;
const STEPS = 144;

const unknownCurrency: Answer = { status: 400, body: { error: 'Unknown currency' } };

/** Spot prices with market data, and the histories that lead up to them. */
export function createPrices(): Backend {
  const pricingTokens = (priceOf: (assetId: string) => number) =>
    answerFrom((assetId) =>
      assetId.includes('/slip44:') ? findMarket(assetId) : { id: assetId, price: priceOf(assetId), swing: 1 },
    );
  return {
    normal: answerFrom(findMarket),
    empty: answerFrom(() => undefined),
    wrong: route(API_PATHS.prices, {
      v3SpotPrices: ({ query }) => ({
        body: Object.fromEntries(readList(query.assetIds).map((assetId) => [assetId, { price: 'a lot' }])),
      }),
      v1Historical: () => ({ body: { prices: [['yesterday', null]] } }),
      v3Historical: () => ({ body: { prices: [['yesterday', null]] } }),
    }),
    /** The prices change from one request to the next. */
    moving: answerFrom((assetId) => {
      const market = findMarket(assetId);
      return market && { ...market, price: market.price * (1 + 0.01 * market.swing * Math.sin(Date.now() / 50_000)) };
    }),
    /** Every token has a price, also one that was deployed a moment ago. */
    everything: pricingTokens((assetId) => (1 + (Number.parseInt(assetId.slice(-4), 16) || 0)) / 1000),
    /** Every token is worth next to nothing. */
    tiny: pricingTokens(() => 0.0000000012),
  };
}

function answerFrom(find: (assetId: string) => Market | undefined) {
  return route(API_PATHS.prices, {
    v3SpotPrices({ query: { assetIds, vsCurrency = 'usd', includeMarketData } }) {
      const rate = dollarRates[vsCurrency.toLowerCase()];
      if (!rate) return unknownCurrency;
      const describe = (market: Market | undefined) => {
        if (!market) return null;
        return includeMarketData === 'false' ? { price: market.price * rate } : toMarketData(market, rate);
      };
      return { body: Object.fromEntries(readList(assetIds).map((assetId) => [assetId, describe(find(assetId))])) };
    },
    v1Historical: ({ values: [chainId, address], query }) =>
      toHistory(find(`eip155:${chainId}/erc20:${address}`), query),
    v3Historical: ({ values, query }) => toHistory(find(values.join('/')), query),
  });
}

function toHistory(market: Market | undefined, query: BackendRequest['query']): Answer {
  const rate = dollarRates[(query.vsCurrency ?? 'usd').toLowerCase()];
  if (!rate) return unknownCurrency;
  if (!market) return notFound;
  const now = Date.now();
  const [, count, unit = ''] = /^(\d+)([hdwmy])$/.exec(query.timePeriod ?? '7d') ?? [];
  const to = Number(query.to) || now;
  const from = Number(query.from) || to - (Number(count) * (UNITS_MS[unit] ?? 0) || LONGEST_PERIOD_MS);
  const times = Array.from({ length: STEPS + 1 }, (_, step) => Math.round(from + ((to - from) * step) / STEPS));
  return { body: { prices: times.map((time) => [time, priceBefore(market, now - time) * rate]) } };
}
