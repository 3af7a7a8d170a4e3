/*
 * Checks the arithmetic behind the balance on the home: how slices become a status, a total and
 * whole percentages, how small shares are joined, and how the day's change is worked out. The
 * functions are pure, so plain inputs are enough and nothing is mocked.
 */
import { expect, it } from 'vitest';
import { computeAggregateHero24hDelta } from './computeAggregateHero24hDelta';
import type { BalanceBreakdownSlice, SliceKey } from './slices';
import { joinSmallest, summarizeSlices } from './summarizeSlices';

/**
 * A number makes a ready slice with that value. A status makes a slice with the value 0, as the
 * slice type demands for everything that is not ready.
 */
const slice = (key: SliceKey, value: number | BalanceBreakdownSlice['status']): BalanceBreakdownSlice =>
  typeof value === 'number'
    ? { key, isVisible: true, status: 'ready', valueFiat: value }
    : { key, isVisible: true, status: value, valueFiat: 0 };

// In the first case each share is 33.33, the floors add up to 99, and the missing 1 goes to money,
// which comes first in SLICE_ORDER when the remainders tie. An ineligible slice is dropped and so
// has no entry in percents. Loading tokens hold back the whole summary even when perps is ready.
it.each([
  {
    slices: [slice('defi', 1), slice('tokens', 1), slice('money', 1)],
    status: 'ready',
    total: 3,
    percents: [34, 33, 33],
  },
  { slices: [slice('tokens', 5), slice('perps', 'ineligible')], status: 'ready', total: 5, percents: [100] },
  { slices: [slice('tokens', 0)], status: 'ready', total: 0, percents: [undefined] },
  {
    slices: [slice('tokens', 5), slice('perps', 'error')],
    status: 'partial',
    total: 5,
    percents: [undefined, undefined],
  },
  {
    slices: [slice('tokens', 'loading'), slice('perps', 5)],
    status: 'loading',
    total: 5,
    percents: [undefined, undefined],
  },
  {
    slices: [slice('tokens', 'loading'), slice('perps', 'error')],
    status: 'loading',
    total: 0,
    percents: [undefined, undefined],
  },
  { slices: [slice('tokens', 'error')], status: 'error', total: 0, percents: [undefined] },
])('a $status total of $total has the shares $percents', ({ slices, ...expected }) => {
  const { status, totalFiat, shares } = summarizeSlices(slices);
  expect({ status, total: totalFiat, percents: shares.map(({ percent }) => percent) }).toEqual(expected);
});

it('names at most three shares, and sums up the rest', () => {
  // These add up to 100, so each value is also its percentage.
  const values = { money: 2, tokens: 50, perps: 0, predict: 8, defi: 40 };
  const name = (given: Partial<typeof values>) => {
    const slices = Object.entries(given).map(([key, value]) => slice(key as SliceKey, value));
    const { own, others } = joinSmallest(summarizeSlices(slices).shares);
    return { own: own.map(({ key }) => key), others: others && [others.key, others.valueFiat, others.percent] };
  };
  // Four values are above zero, one more than fits. The two largest keep their names, and predict
  // with 8 and money with 2 become 10 under the key of the larger.
  expect(name(values)).toEqual({ own: ['tokens', 'defi'], others: ['predict', 10, 10] });
  // Three values fit, so nothing is joined. They keep the slice order and are not sorted by size:
  // predict with 8 stays before defi with 40.
  expect(name({ ...values, money: 0 })).toEqual({ own: ['tokens', 'predict', 'defi'], others: undefined });
});

// A total of 110 after a gain of 10 was 100 before, which gives 0.1; the 50 of perps is ignored
// there because it is not included. A gain as large as the total leaves a previous value of 0 and
// no percentage. NaN from perps counts as 0.
it.each([
  [{ totalFiat: 100 }, undefined],
  [
    { totalFiat: 110, tokensDelta: { amount: 10 }, perpsFiatContribution: 50 },
    { amount: 10, percent: 0.1 },
  ],
  [{ totalFiat: 100, tokensDelta: { amount: 100 } }, { amount: 100 }],
  [
    { totalFiat: 50, includePerpsContribution: true, perpsFiatContribution: -50 },
    { amount: -50, percent: -0.5 },
  ],
  [
    { totalFiat: 50, includePerpsContribution: true, perpsFiatContribution: Number.NaN },
    { amount: 0, percent: 0 },
  ],
])('the change of %j is %j', (inputs, delta) => {
  // The inputs are spread last so that a case can override the defaults. toEqual ignores undefined
  // properties, so an expected delta without percent matches one where it is undefined.
  expect(
    computeAggregateHero24hDelta({ includePerpsContribution: false, perpsFiatContribution: 0, ...inputs }),
  ).toEqual(delta);
});
