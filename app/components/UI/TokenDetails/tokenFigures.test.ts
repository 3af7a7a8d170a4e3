/*
 * Checks the plain functions behind the token page: contract facts, price calculation, chart
 * points and labels, and formatted figures. Nothing is rendered and no controller runs; most cases
 * are tables that pair an input with its expected result. The chart and price cases build their
 * history with one helper, so only the times differ between points.
 */
import { ZERO_ADDRESS } from '@nembra/primitives';
import { expect, it } from 'vitest';
import { DAY } from '~/constants/time';
import { formatMarketDetails } from './facts/formatMarketDetails';
import { getShownContractAddress, isTronNativeToken, resolveTokenDetails } from './facts/getTokenDetails';
import { calculateAssetPrice } from './price/calculateAssetPrice';
import { formatTokenPrice } from './price/formatTokenPrice';
import { getScaleLabels } from './price/getScaleLabels';
import { distributeDataPoints, findIndexAtPosition, findNearestIndex, type PricePoint } from './price/pricePoints';
import { formatCompactCount, formatLiquidityUsd, formatSharePrice } from './share/shareFigures';

const SOLANA = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp';
/**
 * Kept in mixed case, because a lower-case copy goes in and this checksummed form must come out.
 */
const ADDRESS = '0x6023d0d60f73F9681593650eCF5c3d10281eE947';
/**
 * Each point has the price 2, which makes 2 the comparison price in the calculations below.
 */
const pointsAt = (times: number[]) => times.map((time): PricePoint => [time, 2]);

// The expected values stand for contract, decimals and lists. Missing decimals of the EVM coin
// become 18, but an explicit 0 stays 0. On Solana, a native coin and an address that is no valid
// ID both give null for all three.
it.each([
  [{ chainId: '0x1', address: ZERO_ADDRESS, isETH: true }, [ZERO_ADDRESS, 18, '']],
  [{ chainId: '0x1', address: ADDRESS.toLowerCase(), decimals: 0, aggregators: [] }, [ADDRESS, 0, '']],
  [{ chainId: SOLANA, address: 'Mint1', decimals: 6, aggregators: ['A', 'B'] }, ['Mint1', 6, 'A, B']],
  [{ chainId: SOLANA, address: `${SOLANA}/slip44:501`, decimals: 0, aggregators: [] }, [null, null, null]],
  [{ chainId: SOLANA, address: 'no id at all' }, [null, null, null]],
])('reads contract, decimals and lists of %j', (token, values) => {
  // `Object.values` follows the order of the properties, so reordering the returned object breaks
  // these rows.
  expect(Object.values(resolveTokenDetails(token))).toEqual(values);
});

it('gives a native coin no address to copy, and does not take a token for a coin by its ticker', () => {
  // The first row of the table above reports the zero address as this coin's contract; here, where
  // an address would be copied, it must be null.
  expect(getShownContractAddress({ chainId: '0x1', address: ZERO_ADDRESS, isETH: true, isNative: true })).toBeNull();
  expect(['tron:728126428', '0x1'].map((chainId) => isTronNativeToken({ ticker: 'TRX', chainId }))).toEqual([
    true,
    false,
  ]);
});

// For an EVM asset the two rates are multiplied: 0.5 × 10 = 5, which is 3 above the comparison
// price of 2. Without the second rate the price is 0 and the difference -2. Other assets use their
// rate directly, so 3 gives a difference of 1. No rate at all gives a difference of 0, while a
// known rate of '0' gives -2.
it.each([
  [
    { isEvmAssetSelected: true, exchangeRate: 0.5, tickerConversionRate: 10 },
    { currentPrice: 5, priceDiff: 3 },
  ],
  [
    { isEvmAssetSelected: true, exchangeRate: 0.5 },
    { currentPrice: 0, priceDiff: -2 },
  ],
  [
    { isEvmAssetSelected: false, exchangeRate: 3 },
    { currentPrice: 3, priceDiff: 1 },
  ],
  [{ isEvmAssetSelected: false }, { currentPrice: 0, priceDiff: 0 }],
  [
    {
      isEvmAssetSelected: false,
      multichainAssetRates: { rate: '0', marketData: { pricePercentChange: { P200D: 7 } } },
    },
    { currentPrice: '0', priceDiff: -2, pricePercentChange: 7 },
  ],
])('calculates the price of %j', (input, result) => {
  expect(calculateAssetPrice({ ...input, prices: pointsAt([1]), timePeriod: '3m' })).toEqual({
    ...result,
    comparePrice: 2,
  });
});

it('thins a long history to 100 points, including the first and the last', () => {
  // One point more than the limit, with times equal to the indexes, so the last time must still be
  // 100.
  const points = pointsAt(Array.from({ length: 101 }, (_, index) => index));
  const thinned = distributeDataPoints(points);
  expect([thinned.length, thinned[0]?.[0], thinned.at(-1)?.[0]]).toEqual([100, 0, 100]);
});

it('finds the point nearest to a time and to a touch', () => {
  const points = pointsAt([10, 20, 110]);
  // 15 is equally far from 10 and 20 and goes to the later point. 64 is 44 away from 20 and 46
  // away from 110, so it goes to 20. Times outside the range go to the nearest end.
  expect([0, 14, 15, 64, 999].map((time) => findNearestIndex(points, time))).toEqual([0, 0, 1, 1, 2]);
  expect(findNearestIndex([], 1)).toBe(-1);
  // Positions map to time, not to the index: on a width of 200 the range 10 to 110 puts x = 20 at
  // time 20, and x = 150 at time 85, which is nearest to 110.
  expect([-30, 20, 150, 500].map((x) => findIndexAtPosition(points, x, 200))).toEqual([0, 1, 2, 2]);
});

it.each([
  [1, ['12:00', '18:00', '00:00', '06:00']],
  [90, ['Apr', 'May', 'Jun']],
  [1825, ['2022', '2023', '2024', '2025', '2026']],
])('labels a chart of %i days with round times', (days, texts) => {
  // Local time, and month 5 is June. One day back starts at 9:41 the day before, so the first
  // round label is 12:00.
  const toMs = new Date(2026, 5, 15, 9, 41).getTime();
  expect(getScaleLabels({ fromMs: toMs - days * DAY, toMs }, 'en').map(({ text }) => text)).toEqual(texts);
});

// The last two columns are the price on the page and the shared price. They differ in precision
// for 0.01234567, and for 0, which the shared form treats as unknown.
it.each([
  [2500, 'usd', '$2,500.00', '$2,500.00'],
  [0.25, 'eur', '€0.25', '€0.25'],
  [0.01234567, 'usd', '$0.01235', '$0.012346'],
  [0.0000000012, 'usd', '$0.0₈12', '$0.0₈12'],
  [1.5, 'wxyz', '1.50 WXYZ', '1.50 WXYZ'],
  [0, 'usd', '$0.00', '—'],
])('formats a price of %d %s', (price, currency, onPage, shared) => {
  expect([formatTokenPrice(price, currency), formatSharePrice(price, currency)]).toEqual([onPage, shared]);
});

it('abbreviates large figures, converts only money, and leaves out unknown values', () => {
  // With a rate of 2 the market cap of 2 billion becomes €4.00B and the high of 4 becomes €8.00,
  // while the supply is a count and stays 1,234.
  const figures = { marketCap: 2e9, totalVolume: 0, circulatingSupply: 1234, allTimeHigh: 4 };
  const options = { locale: 'en', currentCurrency: 'eur', needsConversion: true, conversionRate: 2 } as const;
  expect(formatMarketDetails(figures, options)).toMatchObject({
    marketCap: '€4.00B',
    totalVolume: null,
    circulatingSupply: '1,234',
    allTimeHigh: '€8.00',
    allTimeLow: null,
  });
  expect([0, 999.6, 1500].map(formatCompactCount)).toEqual([null, '1000', '1.50K']);
  // An empty list and a pool without a reserve both add up to 0, which counts as unknown.
  const pools = [[], [{}], [{ reserveUSD: 1e6 }, {}, { reserveUSD: 5e5 }]];
  expect(pools.map((list) => formatLiquidityUsd(list, 'en', 'usd'))).toEqual([null, null, '$1.50M']);
});
