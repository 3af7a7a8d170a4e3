/*
 * Checks the rules of ranking, feed, positions, chart and links as plain functions, without
 * rendering a screen. Small builders supply valid default objects, and each test changes only the
 * fields it is about. Times are derived from one fixed moment, so the results do not depend on
 * when the tests run.
 */
import type { FeedItem, Position, Trade } from '@nembra/social-controllers';
import { expect, it } from 'vitest';
import { groupByDay, toFeedRow, toFeedRows } from './feed/feedRows';
import { getTraderMetricDisplay, rankTradersByMetric } from './leaderboard/ranking';
import {
  derivePercentChange,
  findPeriodForMarkers,
  getFirstLoadedPeriodCoveringTrades,
  getRecommendedTradeFocusPeriod,
  mapTradesToMarkers,
  planTradeFocus,
} from './position/chartRules';
import { findCurrentSection } from './position/findCurrentSection';
import { sortPositions } from './profile/profileRules';
import { readPostAddress } from './profile/readPostAddress';
import { getSupportedXyzPerpMarketSymbol, isClosedPosition, tradeTimestampToMs } from './utils/positions';
import { positionToQuickBuyTarget } from './utils/quickBuyTarget';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/**
 * Months count from 0, so this is noon UTC on 15 June 2026.
 */
const NOW = Date.UTC(2026, 5, 15, 12);

const makeTrade = (change: Partial<Trade> = {}): Trade => ({
  direction: 'buy',
  intent: 'enter',
  tokenAmount: 1,
  usdCost: 100,
  timestamp: NOW,
  transactionHash: '0x1',
  ...change,
});
/**
 * The address has 40 hex digits, as 'ab' is repeated 20 times, so a test that expects null must
 * break something on purpose.
 */
const makePosition = (change: Partial<Position>): Position => ({
  positionId: 'one',
  chain: 'base',
  tokenAddress: `0x${'ab'.repeat(20)}`,
  tokenSymbol: 'ABC',
  tokenName: 'Abc',
  positionAmount: 1,
  boughtUsd: 100,
  soldUsd: 0,
  realizedPnl: 0,
  trades: [],
  ...change,
});
const makeItem = (change: Partial<FeedItem> = {}): FeedItem => ({
  id: 'a',
  trader: { profileId: 'p', address: '0x1' },
  chain: 'base',
  tokenAddress: `0x${'ab'.repeat(20)}`,
  tokenSymbol: 'ABC',
  tokenName: 'Abc',
  isNewPosition: false,
  trade: makeTrade(),
  ...change,
});

it('ranks by the selected figure, those without one last, and never shows a missing figure as a gain', () => {
  // The two traders with 5 get ranks 2 and 3, not a shared one. The empty object has no figure and
  // must come last.
  const traders = [{ pnlValue: 5 }, {}, { pnlValue: 5, winRatePercent: 1 }, { pnlValue: 9 }];
  expect(rankTradersByMetric(traders, 'pnl').map(({ pnlValue, rank }) => [rank, pnlValue])).toEqual([
    [1, 9],
    [2, 5],
    [3, 5],
    [4, undefined],
  ]);
  expect(getTraderMetricDisplay({}, 'roi')).toEqual({ label: '—', isPositive: false });
  // A zero profit counts as positive, but a zero win rate does not.
  expect(getTraderMetricDisplay({ pnlValue: 0 }, 'pnl')).toEqual({ label: '$0.00', isPositive: true });
  expect(getTraderMetricDisplay({ winRatePercent: 0 }, 'winRate')).toEqual({ label: '0%', isPositive: false });
});

it('buys exactly the token on the screen, on its chain, and nothing without a valid address', () => {
  // This address text reads as a whole asset id with a chain and contract of its own. If it were
  // accepted, the purchase could go to another token than the one on the screen.
  const evil = `eip155:1/erc20:0x${'66'.repeat(20)}`;
  expect(positionToQuickBuyTarget(makePosition({ chain: 'Base' }))).toMatchObject({ chain: 'eip155:8453' });
  expect(positionToQuickBuyTarget(makePosition({ chain: 'hyperliquid' }))).toBeNull();
  // Every plain object inherits a 'constructor' property, so a chain lookup must consider own keys
  // only, as chainNameToId does.
  expect(positionToQuickBuyTarget(makePosition({ chain: 'constructor' }))).toBeNull();
  expect(positionToQuickBuyTarget(makePosition({ tokenAddress: evil }))).toBeNull();
  expect(toFeedRow(makeItem({ tokenAddress: evil }))).toBeNull();
  // Without an address, the target would be the chain's native coin.
  expect(['', 'ABC', '0xab'].map((tokenAddress) => positionToQuickBuyTarget(makePosition({ tokenAddress })))).toEqual([
    null,
    null,
    null,
  ]);
  // A market of another list is mapped to the same asset in the xyz list, and the flag tells the
  // caller to check that it exists there.
  expect(getSupportedXyzPerpMarketSymbol('alt:GOLD')).toEqual({
    targetSymbol: 'xyz:GOLD',
    requiresXyzMarketCheck: true,
  });
  expect(getSupportedXyzPerpMarketSymbol('BTC')).toEqual({ targetSymbol: 'BTC', requiresXyzMarketCheck: false });
});

it.each([
  ['https://x.com/quiet_harbor', { url: 'https://x.com/quiet_harbor', handle: '@quiet_harbor' }],
  ['http://x.com/quiet', undefined],
  ['https://x.com.evil.example/quiet', undefined],
  ['javascript:alert(1)', undefined],
  ['https://x.com/i/flow/login?to=evil', undefined],
  [null, undefined],
])('opens a profile for %s, or nothing', (address, expected) => expect(readPostAddress(address)).toEqual(expected));

it('shows each trade once, grouped by day, and no transfers', () => {
  // This time is in seconds, while the row must report milliseconds.
  const first = makeItem({ trade: makeTrade({ timestamp: NOW / 1000 }) });
  const rows = toFeedRows([
    first,
    makeItem({ id: 'b', trade: makeTrade({ timestamp: NOW - 2 * DAY }) }),
    first,
    makeItem({ id: 'c', trade: makeTrade({ classification: 'send' }) }),
    makeItem({ id: 'd' }),
  ]);
  expect(rows.map(({ id, timestamp }) => [id, timestamp])).toEqual([
    ['a', NOW],
    ['b', NOW - 2 * DAY],
    ['d', NOW],
  ]);
  // The order of the rows is kept, and only neighbours are grouped. The rows 'a' and 'd' share a
  // day, but 'b' lies between them, so there are three groups of one.
  expect(groupByDay(rows).map(({ data }) => data.length)).toEqual([1, 1, 1]);
  // A sale that enters a position opens a short. The symbol is shown without its list, but trading
  // uses the xyz market.
  const perp = makeItem({ chain: 'hyperliquid', tokenSymbol: 'alt:BTC', trade: makeTrade({ direction: 'sell' }) });
  expect(toFeedRow(perp)).toMatchObject({ action: 'opened_short', marketSymbol: 'BTC', tradeSymbol: 'xyz:BTC' });
  // A sale that exits must have been preceded by a purchase, so the closed side is long.
  const exit = makeTrade({ direction: 'sell', intent: 'exit' });
  expect(toFeedRow({ ...perp, trade: exit })).toMatchObject({ action: 'closed_long' });
});

it('recognizes a closed position, and sorts closed ones by profit', () => {
  // An amount of 0 is not enough for a token position; something must also have been sold.
  expect(isClosedPosition({ chain: 'base', positionAmount: 0, soldUsd: 0 })).toBe(false);
  expect(isClosedPosition({ chain: 'base', positionAmount: 0, soldUsd: 12.5 })).toBe(true);
  // For perps the current value comes first. Its 0 is a real figure, so the margin of 50 and the
  // amount of 1 are not consulted.
  expect(isClosedPosition({ chain: 'HyperLiquid', currentValueUSD: 0, marginUsd: 50, positionAmount: 1 })).toBe(true);
  const positions = [
    makePosition({ positionId: 'loss', realizedPnl: -10 }),
    makePosition({ positionId: 'gift', realizedPnl: 40, boughtUsd: 0 }),
    makePosition({ positionId: 'gain', realizedPnl: 20 }),
  ];
  // By value the scores are -10, 40 and 20. By percentage they are -10, 0 and 20, because the gift
  // has no purchase to measure against, so it drops behind the gain.
  const order = (sort: 'value' | 'pnl') => sortPositions(positions, sort, 'closed').map(({ positionId }) => positionId);
  expect([order('value'), order('pnl')]).toEqual([
    ['gift', 'gain', 'loss'],
    ['gain', 'gift', 'loss'],
  ]);
});

it('measures the one-hour change from an hour ago, and that of other periods from their start', () => {
  // The second point lies two minutes before the hour mark and the third one minute after it. The
  // nearer one is the base, so the change is 210 / 200, or 5%; the one-day change is 210 / 50, or
  // 320%. One time is a string, which must work too.
  const prices = [
    [NOW - DAY, 50],
    [NOW - HOUR - 120_000, 100],
    [String(NOW - HOUR + 60_000), 200],
    [NOW, 210],
  ] as const;
  expect(derivePercentChange(prices, '1H', NOW)).toBeCloseTo(5);
  expect(derivePercentChange(prices, '1D', NOW)).toBeCloseTo(320);
  // A start price of 0 allows no percentage, so there is no result instead of Infinity.
  expect(derivePercentChange([[NOW, 0]], '1D', NOW)).toBeUndefined();
  expect(derivePercentChange([], '1H', NOW)).toBeUndefined();
});

/**
 * Prices are flat because only the times matter here. The last candle starts one width before the
 * end: 24 hourly candles from a day ago end with the one at NOW - HOUR.
 */
const makeCandles = (from: number, count: number, width: number) =>
  Array.from({ length: count }, (_, index) => ({
    time: from + index * width,
    open: 1,
    high: 1,
    low: 1,
    close: 1,
    volume: 0,
  }));

it('finds the period that includes all trades, and waits for data that are still loading', () => {
  // The first trade is given in seconds and the second in milliseconds, so both units must be
  // compared correctly.
  const trades = [makeTrade({ timestamp: (NOW - 3 * DAY) / 1000 }), makeTrade()];
  const day = [[NOW - DAY, 1] as const, [NOW, 1] as const];
  const week = [[NOW - 7 * DAY, 1] as const, [NOW, 1] as const];
  // The month's data would cover the trades, but the week is not loaded yet. The answer is null,
  // so that the chart does not skip a shorter period that may fit.
  expect(getFirstLoadedPeriodCoveringTrades(trades, { '1D': day, '1M': week }, '1D')).toBeNull();
  expect(getFirstLoadedPeriodCoveringTrades(trades, { '1D': day, '1W': week }, '1D')).toBe('1W');
  expect(getFirstLoadedPeriodCoveringTrades([], {}, '1M')).toBe('1M');

  const markers = { min: NOW - 3 * DAY, max: NOW };
  const short = { ohlcvData: makeCandles(NOW - DAY, 24, HOUR), isLoading: false };
  const long = { ohlcvData: makeCandles(NOW - 7 * DAY, 168, HOUR), isLoading: false };
  expect(findPeriodForMarkers('1D', { '1D': short, '1W': long }, markers)).toBe('1W');
  // While the week is loading, the month is not chosen either, although its candles already cover
  // the markers.
  expect(findPeriodForMarkers('1D', { '1D': short, '1W': { ...long, isLoading: true }, '1M': long }, markers)).toBe(
    undefined,
  );
  // The current period already covers the markers, so there is nothing to switch to.
  expect(findPeriodForMarkers('1W', { '1W': long, '1M': long }, markers)).toBeUndefined();
});

// A negative age is a trade in the future and is treated like a new one. An age of exactly seven
// days still fits the week, and an unreadable time gives the widest period.
it.each([
  [0, '1H'],
  [-DAY, '1H'],
  [5 * HOUR, '1D'],
  [7 * DAY, '1W'],
  [20 * DAY, '1M'],
  [Number.NaN, 'All'],
])('shows a trade of %d ms ago in the period %s', (age, period) => {
  expect(getRecommendedTradeFocusPeriod(NOW - age, NOW)).toBe(period);
});

it('assigns a trade to the nearest point, and leaves out those outside the line', () => {
  const prices = [
    [NOW, 1],
    [NOW + 100, 2],
    [NOW + 200, 3],
  ] as const;
  const at = (offset: number) => makeTrade({ timestamp: NOW + offset });
  // Offset 50 is equally far from points 0 and 1 and goes to the earlier one, while 151 is nearer
  // to point 2. Offsets 201 and -1 lie outside the line and get no marker.
  const marked = mapTradesToMarkers([at(0), at(50), at(151), at(200), at(201), at(-1)], prices);
  expect(marked.map(({ index }) => index)).toEqual([0, 0, 2, 2]);
  // A single point makes no line, so even a trade at exactly that time is left out.
  expect(mapTradesToMarkers([at(0)], [[NOW, 1]])).toEqual([]);
});

it('switches to a longer period for an old trade, and also shows one that has only just happened', () => {
  const candles = makeCandles(NOW - DAY, 24, HOUR);
  const plan = (timestamp: number, period: '1D' | 'All' = '1D') =>
    planTradeFocus({ request: { id: 'a', timestamp, nonce: 1 }, candles, period, hasChart: true });
  // The time comes in as seconds and goes out as milliseconds. The visible span is a quarter of
  // the day, six hours.
  expect(plan((NOW - 5 * HOUR) / 1000)).toEqual({ kind: 'focus', time: NOW - 5 * HOUR, spanMs: DAY / 4 });
  // The last candle starts an hour before NOW, so this trade is later than every candle time and
  // must still be focused.
  expect(plan(NOW - 60_000)).toMatchObject({ kind: 'focus' });
  expect(plan(NOW - 3 * DAY)).toEqual({ kind: 'move', period: '1W' });
  // No period is longer than 'All', so an older trade ends the search here instead of causing
  // another move.
  expect(plan(NOW - 3 * DAY, 'All')).toEqual({ kind: 'give-up' });
  expect(plan(NOW + 5 * DAY)).toEqual({ kind: 'give-up' });
  expect(plan(Number.NaN)).toEqual({ kind: 'wait' });
});

it('names the day of the trades just below the pinned chart', () => {
  // The sections start at 600, 1000 and 1500 in the scrolled content, and the chart's lower edge
  // is at scrollY + 300. Scrolled by 300, the edge is at 600 and reaches section 0; scrolled by
  // 200, it is at 500, before the first.
  const sizes = { chartBlockHeight: 300, listHeaderHeight: 600, offsets: [0, 400, 900] };
  expect([200, 300, 700, 2000].map((scrollY) => findCurrentSection({ scrollY, ...sizes }))).toEqual([-1, 0, 1, 2]);
  // Position 700 is already past the first section's start at 600, yet without a chart height no
  // section is current.
  expect(findCurrentSection({ scrollY: 700, ...sizes, chartBlockHeight: 0 })).toBe(-1);
});

it('accepts seconds and milliseconds', () => {
  // The limit is 1,000,000,000,000: one below it is taken as seconds and multiplied, the limit
  // itself is kept. Zero and negative values also stay unchanged.
  expect([999_999_999_999, 1_000_000_000_000, 0, -5].map(tradeTimestampToMs)).toEqual([
    999_999_999_999_000, 1_000_000_000_000, 0, -5,
  ]);
});
