import type { PerpsMarketData } from '@nembra/perps-controller';
import { setClockAhead } from '@nembra/test-kit';
import { afterEach, expect, it, vi } from 'vitest';
import { setLocale } from '~/locales/i18n';
import {
  filterAndSortMarkets,
  formatDurationForDisplay,
  formatTimeSinceListing,
  getPresentCategories,
  getRelatedMarketsForMarket,
  isRecentlyListed,
} from './marketRules';

const market = (symbol: string, changes: Partial<PerpsMarketData> = {}): PerpsMarketData => ({
  symbol,
  name: symbol,
  maxLeverage: '10x',
  price: '$1',
  change24h: '$0',
  change24hPercent: '0.00%',
  volume: '$1M',
  openInterest: '$1M',
  ...changes,
});
const symbols = (markets: readonly PerpsMarketData[] = []) => markets.map(({ symbol }) => symbol);
const HOUR = 3_600_000;
const DAY = 24 * HOUR;

afterEach(async () => {
  vi.useRealTimers();
  await setLocale('en');
});

it('lists traded markets by volume, and keeps the order of equal ones', () => {
  const marketData = [
    market('QUIET', { volume: '$---' }),
    market('A'),
    market('BIG', { volume: '$2B' }),
    market('B'),
    market('CLOSED', { openInterest: '$0' }),
  ];
  expect(symbols(filterAndSortMarkets({ marketData, showZeroVolume: false }))).toEqual(['BIG', 'A', 'B']);
  const all = filterAndSortMarkets({ marketData, showZeroVolume: true });
  expect(symbols(all)).toEqual(['BIG', 'A', 'B', 'CLOSED', 'QUIET']);
});

it("offers only categories with markets, and finds a market's neighbours in its category", () => {
  const tesla = market('xyz:TSLA', { isHip3: true, marketType: 'stock' });
  const markets = [
    tesla,
    market('BTC'),
    market('xyz:ODD', { isHip3: true }),
    market('xyz:tsla', { isHip3: true, marketType: 'stock' }),
    market('xyz:NVDA', { isHip3: true, marketType: 'stock' }),
  ];
  expect(getPresentCategories(markets).map(({ id }) => id)).toEqual(['crypto', 'stock']);
  const related = getRelatedMarketsForMarket(tesla, markets);
  expect([related?.collection.label, symbols(related?.markets)]).toEqual(['Stocks', ['xyz:NVDA']]);
  expect(getRelatedMarketsForMarket(market('xyz:ODD', { isHip3: true }), markets)).toBeUndefined();
});

it.each([
  [0, false, '1h ago'],
  [HOUR / 2, true, '1h ago'],
  [36 * HOUR, true, '1 day ago'],
  [49 * HOUR, true, '2 days ago'],
  [30 * DAY - 1, true, '29 days ago'],
  [30 * DAY, false, '30 days ago'],
])('describes the age of a market listed %i ms ago', (age, isRecent, text) => {
  vi.useFakeTimers({ now: 1e12 });
  expect([isRecentlyListed(1e12 - age, 1e12), formatTimeSinceListing(1e12 - age)]).toEqual([isRecent, text]);
});

it('tells the age of a market by the right time, on a phone that is ten days fast', async () => {
  await setClockAhead(10 * DAY);
  expect(formatTimeSinceListing(Date.now() - 12 * DAY - HOUR)).toBe('2 days ago');
});

it.each([
  [5400, '2 hours'],
  [3599, '1 hour'],
  [90, '2 minutes'],
  [59.6, '1 minute'],
  [1, '1 second'],
])('rounds %d seconds to %s', (seconds, text) => {
  expect(formatDurationForDisplay(seconds)).toBe(text);
});

it('writes ages and durations in the language of the app', async () => {
  vi.useFakeTimers({ now: 1e12 });
  await setLocale('de');
  expect([6 * HOUR, 26 * HOUR, 50 * HOUR].map((age) => formatTimeSinceListing(1e12 - age))).toEqual([
    'vor 6 Std.',
    'vor 1 Tag',
    'vor 2 Tagen',
  ]);
  expect([5400, 60].map(formatDurationForDisplay)).toEqual(['2 Stunden', '1 Minute']);
});
