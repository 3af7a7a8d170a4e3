/*
 * Presents the markets of the simulated exchange in the terminal's two formats: descriptions
 * alone, or a snapshot with prices and figures. The `network` parameter selects the exchange, and
 * both formats read the same markets. Only the snapshot advances the exchange first and leaves out
 * delisted markets.
 */
import type { TerminalListItem, TerminalSnapshot } from '@nembra/perps-controller';
import type { Backend, Surroundings } from '../backend';
import { createHyperliquid } from '../hyperliquid';
import type { Market } from '../hyperliquid/Market';
import { endpoints } from '../route';

const TTL_MS = 60_000;

/** Lists the exchange's markets with readable names: /v1/perpetuals without prices, /v2/perpetuals with them. */
export function createPerpsTerminal(world: Surroundings) {
  // Anything but `testnet`, including a missing parameter, selects the mainnet.
  const exchangeOf = (query: Record<string, string>) => {
    const network = query.network === 'testnet' ? 'testnet' : 'mainnet';
    return world.use(createHyperliquid).exchangeOf(network);
  };
  // The age only moves `generatedAt` back; the figures themselves are current.
  const answer = (age = 0) =>
    endpoints({
      'GET /v1/perpetuals': ({ query }) => ({ body: exchangeOf(query).markets.map(describeMarket) }),
      'GET /v2/perpetuals': ({ query }) => {
        const exchange = exchangeOf(query);
        // Must come before the markets are read, so that the snapshot shows their state after the
        // advance.
        exchange.advance();
        const markets = exchange.markets.filter(({ seed }) => !seed.isDelisted);
        const snapshot: TerminalSnapshot = {
          network: exchange.network,
          generatedAt: world.now() - age,
          ttlMs: TTL_MS,
          markets: markets.map((market) => describeFigures(market, world.now())),
        };
        return { body: snapshot };
      },
    });
  return {
    scenarios: {
      normal: answer(),
      /** The market data is an hour old. */
      stale: answer(3_600_000),
      // The two paths differ in shape: a bare list for the first, a snapshot object for the other.
      empty: ({ path }) => ({
        body: path === '/v1/perpetuals' ? [] : { network: 'mainnet', generatedAt: world.now(), ttlMs: 0, markets: [] },
      }),
      wrong: () => ({ body: { markets: 'none' } }),
    },
  } satisfies Backend;
}

/**
 * Delisted markets are included here and marked, so a client must check `isDelisted` itself.
 */
function describeMarket({ seed, listedAt }: Market): TerminalListItem {
  return {
    symbol: seed.coin,
    name: seed.name,
    description: seed.description,
    keywords: seed.keywords,
    tags: undefined,
    categories: [seed.category],
    marketType: seed.category,
    listedAt,
    szDecimals: seed.szDecimals,
    maxLeverage: seed.maxLeverage,
    marginTableId: seed.maxLeverage,
    onlyIsolated: seed.marginMode && true,
    isDelisted: seed.isDelisted,
    minimumOrderSize: undefined,
  };
}

/**
 * Prices are converted to numbers before the change is computed: 110 now and 100 a day ago give a
 * change of 10 and 10 percent. The funding rate is held in billionths, so 12,500 becomes
 * 0.0000125.
 */
function describeFigures(market: Market, now: number): TerminalSnapshot['markets'][number] {
  const { seed, dex, mark, fundingRate, listedAt } = market;
  const price = market.toNumber(mark);
  // Without an earlier price, the current one stands in. The change is then 0 instead of a
  // division by zero.
  const before = market.toNumber(market.priceADayBefore(now)) || price;
  return {
    symbol: seed.coin,
    name: seed.name,
    description: seed.description ?? null,
    maxLeverage: seed.maxLeverage,
    markPrice: price,
    change24h: price - before,
    changePercent24h: (price / before - 1) * 100,
    volume24h: seed.dayVolumeUsd,
    openInterest: seed.openInterestUsd,
    funding: Number(fundingRate) / 1e9,
    dex: dex.name || 'main',
    category: seed.category,
    keywords: seed.keywords,
    tags: undefined,
    listedAt,
  };
}
