/*
 * Checks the order book functions on small hand-made levels: merging into steps, comparing the
 * sides, dropping outliers, choosing request parameters and writing prices.
 */
import type { PerpsOrderBookLevel } from '@nembra/perps-controller';
import { expect, it } from 'vitest';
import {
  aggregateOrderBookLevels,
  calculateAggregationParams,
  formatOrderBookPrice,
  getDepthRatio,
  getGroupingSteps,
  getOrderBookPriceFormat,
  groupOrderBook,
  keepNearLevels,
} from './orderBookGrouping';

/**
 * Totals start at zero, so a correct total in a grouped result must come from the grouping itself.
 */
const makeLevels = (...levels: [price: number, size: number][]): PerpsOrderBookLevel[] =>
  levels.map(([price, size]) => ({
    price: String(price),
    size: String(size),
    total: '0',
    notional: (price * size).toFixed(2),
    totalNotional: '0',
  }));

// 100.7 and 100.3 both fall to 100: the size is 1 + 2 = 3 and the notional 100.70 + 200.60 =
// 301.30. The total then runs on to 4 at the next level.
it('merges levels by rounding away from the middle price, and adds up their sizes', () => {
  expect(aggregateOrderBookLevels(makeLevels([100.7, 1], [100.3, 2], [99.9, 1]), 1, 'bid')).toEqual([
    { price: '100', size: '3', total: '3', notional: '301.30', totalNotional: '301.30' },
    { price: '99', size: '1', total: '4', notional: '99.90', totalNotional: '401.20' },
  ]);
  expect(aggregateOrderBookLevels(makeLevels([100.8, 1], [101.2, 2]), 1, 'ask')).toMatchObject([
    { price: '101', total: '1' },
    { price: '102', total: '3', totalNotional: '303.20' },
  ]);
  // With floating-point numbers, 1.13 / 0.01 is below 113 and 0.07 / 0.01 above 7.
  for (const [price, step] of [
    [1.13, 0.01],
    [0.07, 0.01],
    [0.0000123, 0.0000001],
  ] as const) {
    // A price already on a step must stay put, whether it is rounded down or up.
    for (const side of ['bid', 'ask'] as const) {
      const [level] = aggregateOrderBookLevels(makeLevels([price, 1]), step, side);
      expect(Number(level?.price), `${side} ${price}`).toBe(price);
    }
  }
});

it('compares the two sides of the book by their shown levels', () => {
  const side = Array.from({ length: 30 }, (_, index) => [100 + index, 1] as [number, number]);
  const book = { bids: makeLevels(...side.toReversed()), asks: makeLevels(...side) };
  // Neighbouring prices merge into steps of 2. Ten bid steps hold 2 each, which makes 20; the asks
  // reach 19, since 100 is alone in its step.
  const { bids, asks, maxTotal } = groupOrderBook(book, 2, 10);
  expect([bids.length, asks.length, maxTotal]).toEqual([10, 10, 20]);
  const withTotal = (total: string) => [{ ...book.bids[0]!, total }];
  expect(getDepthRatio(withTotal('4'), withTotal('3'))).toEqual({ buyPercent: 57, sellPercent: 43 });
  expect(getDepthRatio(withTotal('1'), withTotal('7'))).toEqual({ buyPercent: 13, sellPercent: 87 });
  expect(getDepthRatio([], withTotal('0'))).toBeNull();
});

it('leaves a far-off order out of the depth chart, and keeps all others', () => {
  const asks = makeLevels([3411, 1], [3412, 1], [3414, 1]);
  const bids = makeLevels([3410, 1], [3409, 1], [3407, 1]);
  // The middle is 3410.5 and the median distance 1.5, so levels within 4.5 stay and the bid at
  // 2400 goes.
  const all = groupOrderBook({ bids: [...bids, ...makeLevels([2400, 50])], asks }, 1);
  expect(keepNearLevels(all)).toEqual(groupOrderBook({ bids, asks }, 1));
  const oneSided = groupOrderBook({ bids, asks: [] }, 1);
  expect(keepNearLevels(oneSided)).toEqual(oneSided);
});

// At 65,000, a step of 10 needs four figures. Steps of 1, 2 and 5 need five and differ in the
// mantissa. A step of 1000 at 3.2 would give -2 figures and is held at 2.
it('requests the coarsest grouping that still contains the chosen step', () => {
  const cases: [step: number, price: number, asked: object][] = [
    [10, 65_000, { nSigFigs: 4 }],
    [100, 65_000, { nSigFigs: 3 }],
    [1, 65_000, { nSigFigs: 5 }],
    [2, 65_000, { nSigFigs: 5, mantissa: 2 }],
    [5, 65_000, { nSigFigs: 5, mantissa: 5 }],
    [0.001, 3.2, { nSigFigs: 4 }],
    [1000, 3.2, { nSigFigs: 2 }],
    [1, 0, { nSigFigs: 5 }],
  ];
  for (const [step, price, asked] of cases) expect(calculateAggregationParams(step, price)).toEqual(asked);
});

it('writes all prices of a book with the same decimals, as short as the step allows', () => {
  const write = (step: number, price: number, szDecimals?: number) =>
    formatOrderBookPrice(price, getOrderBookPriceFormat(step, price, szDecimals));
  expect(write(0.5, 3411)).toBe('$3,411.0');
  expect(write(0.001, 1.5, 4)).toBe('$1.50');
  expect(write(1000, 65_000)).toBe('$65K');
  expect(write(0.0000001, 0.0000123)).toBe('$0.000012');
  expect(getOrderBookPriceFormat(0, 100)).toBeNull();
  expect(formatOrderBookPrice('', null)).toBe('$---');
  // At 3411, five figures reach down to 0.1. For the tiny price, six decimals are the limit, and
  // the next step, 0.000002, is more than a tenth of the price.
  expect(getGroupingSteps(3411, 4)).toEqual([0.1, 0.2, 0.5, 1, 10, 100]);
  expect(getGroupingSteps(0.00001234, 0)).toEqual([0.000001]);
});
