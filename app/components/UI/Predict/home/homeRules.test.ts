import { expect, it, vi } from 'vitest';
import { interleaveLiveNowMarkets, splitIntoRows } from './arrange';
import { getFeaturedChoices } from './choices';
import { calculateTotalVolume, getPayoutDisplay, getTimeRemaining } from './featured';
import { computeSectionVisibleRatio, createSectionViewTracker } from './sectionViews';

it.each([
  ['abcde', 'xyzw', 'abxcdyez'],
  ['a', 'xy', 'axy'],
  ['', 'xyzw', 'xyz'],
  ['abc', '', 'abc'],
])('arranges the games %s and the coins %s as %s', (live, crypto, mixed) => {
  expect(interleaveLiveNowMarkets([...live], [...crypto]).join('')).toBe(mixed);
});

it('distributes items over rows', () => {
  const rowsOf = (count: number, rows: number) =>
    splitIntoRows(
      Array.from({ length: count }, (_, index) => index),
      rows,
    ).map((row) => row.length);
  expect([rowsOf(7, 3), rowsOf(5, 2), rowsOf(2, 3), rowsOf(0, 3), rowsOf(3, 0)]).toEqual([
    [3, 2, 2],
    [3, 2],
    [1, 1],
    [],
    [3],
  ]);
});

it.each([
  ['nba', 'ongoing', null, '12:30', '35 mins'],
  ['nba', 'ongoing', null, '12:29', '36 mins'],
  ['nfl', 'ongoing', 'Q3', '08:42', '24 mins'],
  ['nba', 'ongoing', 'Q4', '02:10', '2 mins'],
  ['nba', 'ongoing', 'OT', '04:10', undefined],
  ['ucl', 'ongoing', '1H', '45’', '45 mins'],
  ['epl', 'ongoing', '1H', '45+3', '45 mins'],
  ['ucl', 'ongoing', 'HT', 'HT', undefined],
  ['xyz', 'ongoing', null, '100', '0 mins'],
  ['nfl', 'ended', 'Q4', '12:00', undefined],
] as const)('a game of %s, %s in period %s at %s, has %s left', (league, status, period, elapsed, left) => {
  expect(getTimeRemaining({ league, status, period, elapsed })).toBe(left);
});

it.each([
  { what: 'its only question', dates: ['March 31'], labels: ['Yes', 'No'] },
  { what: 'the last of several dates', dates: ['June 30', 'March 31'], labels: ['June 30'] },
])('offers to bet on $labels for a market with $what', ({ dates, labels }) => {
  const tokens = ['Yes', 'No'].map((title) => ({ id: title, title, price: 0.5 }));
  const outcomes = dates.map((groupItemTitle, index) => {
    return { groupItemTitle, tokens, status: index === 0 ? 'open' : 'closed', acceptingOrders: index === 0 };
  });
  expect(getFeaturedChoices({ outcomes } as never).map(({ label }) => label)).toEqual(labels);
});

it('calculates payouts and volumes', () => {
  expect([0.5, 0.05, 0.999, 1, 0, Number.NaN].map(getPayoutDisplay)).toEqual([
    '$200.00',
    '$2,000.00',
    '$100.10',
    '$100.00',
    '$100.00',
    '$100.00',
  ]);
  expect(calculateTotalVolume([{ volume: '10.5' }, { volume: 4 }, { volume: 'abc' }, {}])).toBe(14.5);
});

it('reports each section once, after the user has looked at it for a moment', () => {
  vi.useFakeTimers();
  try {
    expect(computeSectionVisibleRatio(0, 100, 50, 1000)).toBe(0.5);
    expect(computeSectionVisibleRatio(0, 2000, 500, 800)).toBe(1);
    const viewed: string[] = [];
    const tracker = createSectionViewTracker({ onViewed: (id) => viewed.push(id) });
    tracker.setLayout('top', { top: 0, height: 400 });
    tracker.setLayout('below', { top: 900, height: 400 });
    vi.advanceTimersByTime(1000);
    expect(viewed).toEqual([]);

    tracker.setViewportHeight(800);
    vi.advanceTimersByTime(300);
    tracker.setScrollY(10);
    vi.advanceTimersByTime(200);
    expect(viewed).toEqual(['top']);

    tracker.setScrollY(600);
    vi.advanceTimersByTime(499);
    tracker.setScrollY(0);
    tracker.setScrollY(600);
    vi.advanceTimersByTime(499);
    expect(viewed).toEqual(['top']);
    vi.advanceTimersByTime(1);
    expect(viewed).toEqual(['top', 'below']);

    tracker.reset();
    tracker.destroy();
    vi.advanceTimersByTime(1000);
    expect(viewed).toHaveLength(2);
  } finally {
    vi.useRealTimers();
  }
});
