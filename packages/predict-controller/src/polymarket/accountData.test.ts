import { expect, it } from 'vitest';
import { parsePolymarketActivity, parsePolymarketPositions } from './accountData';

const position = {
  asset: '7',
  eventId: '1',
  conditionId: `0x${'1'.repeat(64)}`,
  outcome: 'Yes',
  outcomeIndex: 0,
  size: 20,
  curPrice: 1,
  redeemable: true,
  cashPnl: 10,
  percentPnl: 100,
  currentValue: 20,
  initialValue: 10,
  avgPrice: 0.5,
  title: 'Will it rain?',
};

it.each([
  {
    name: 'without what was paid for them',
    change: { initialValue: null, avgPrice: null, percentPnl: null },
    sizes: [20],
  },
  { name: 'of another kind of token', change: { asset: '0x7' }, sizes: [] },
  { name: 'in a number that is none', change: { size: '20' }, sizes: [] },
  { name: 'too few to be sold', change: { size: 0.003, redeemable: false, currentValue: 0.0015 }, sizes: [] },
  { name: 'too few to be sold, which have won', change: { size: 0.003, currentValue: 0.003 }, sizes: [0.003] },
  { name: 'too few to be sold, which have lost', change: { size: 0.003, currentValue: 0 }, sizes: [] },
])('shares $name', async ({ change, sizes }) => {
  const positions = await parsePolymarketPositions({ positions: [{ ...position, ...change }] });
  expect(positions.map(({ size }) => size)).toEqual(sizes);
});

it.each([
  { change: {}, status: 'won' },
  { change: { curPrice: 0.5, currentValue: 10, cashPnl: -2 }, status: 'redeemable' },
  { change: { curPrice: 0, currentValue: 0, cashPnl: -12 }, status: 'lost' },
])('a settled position with $change is $status', async ({ change, status }) => {
  const positions = await parsePolymarketPositions({ positions: [{ ...position, ...change }] });
  expect(positions).toMatchObject([{ status }]);
});

it.each([
  { outcome: 'Yes', outcomeIndex: 0, shown: 'Arsenal' },
  { outcome: 'No', outcomeIndex: 1, shown: 'No' },
])('shows a bet of $outcome on whether Arsenal wins as $shown', async ({ shown, ...side }) => {
  const game = { negativeRisk: true, eventSlug: 'epl-ars-che-2026-12-27', slug: 'epl-ars-che-2026-12-27-ars' };
  const teamLookup = () => ({ name: 'Arsenal', abbreviation: 'ars' });
  const positions = await parsePolymarketPositions({ positions: [{ ...position, ...game, ...side }], teamLookup });
  expect(positions).toMatchObject([{ outcome: shown }]);
});

it('gives every activity a time that can be written as a date', () => {
  const seconds = 1_750_000_000;
  const activities = [seconds, seconds * 1000, 1e30].map((timestamp) => ({ type: 'REDEEM', timestamp }));
  const times = parsePolymarketActivity(activities).map(({ entry }) => new Date(entry.timestamp * 1000));
  expect(times.map((time) => time.getFullYear() < 10_000)).toEqual([true, true, true]);
  expect(times[0]).toEqual(new Date(seconds * 1000));
});
