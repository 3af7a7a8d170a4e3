/*
 * Checks the pure helpers behind the history, the portfolio and the chips with fixed inputs. Dates
 * are built in local time, as the grouping does, so the results do not depend on the machine's
 * time zone. The locale is shared state, so it is set back to English after each test.
 */
import type { PredictActivityEntry, PredictActivityRecord } from '@nembra/predict-controller';
import { afterEach, expect, it } from 'vitest';
import { setLocale } from '~/locales/i18n';
import { calculateChipScrollX } from '../parts/chipScroll';
import { formatFunds } from '../parts/formatFunds';
import { getPositionsPnl } from '../portfolio/getPositionsPnl';
import { getPolymarketActivityUrl } from './getPolymarketActivityUrl';
import { groupByDay, toTransactionRow } from './history';

/**
 * Gives seconds, the unit of an entry's timestamp. Months count from zero, so 11 is December.
 */
const at = (...date: [number, number, number, number, number]) => new Date(...date).getTime() / 1000;
/**
 * The random ID keeps records apart, because groupByDay merges those with equal IDs. The given
 * fields come last and win, even an undefined price.
 */
const recordOf = (entry: object): PredictActivityRecord => ({
  id: String(Math.random()),
  providerId: 'polymarket',
  title: 'Will it rain?',
  outcome: 'Yes',
  icon: '',
  entry: { timestamp: 0, marketId: '1', amount: 20, price: 0.415, ...entry } as PredictActivityEntry,
});

afterEach(() => setLocale('en'));

it('groups by calendar day, and keeps the same date of two years apart', () => {
  const now = new Date(2026, 11, 27, 9, 0).getTime();
  // The first two times are 31 minutes apart but on different days. The last belongs to the first
  // day again, so it must join that group instead of opening a new one.
  const times = [at(2026, 11, 27, 0, 30), at(2026, 11, 26, 23, 59), at(2026, 11, 20, 8, 0), at(2026, 11, 27, 8, 0)];
  const activity = [...times, at(2025, 11, 20, 8, 0)].map((timestamp) => recordOf({ type: 'buy', timestamp }));
  // The last entry of the first page is repeated on the second one.
  expect(groupByDay([...activity, activity.at(-1)!], now).map(({ label, rows }) => [label, rows.length])).toEqual([
    ['Today', 2],
    ['Yesterday', 1],
    ['Dec 20', 1],
    ['Dec 20, 2025', 1],
  ]);
});

it('writes the dates of other days in the language of the app', async () => {
  await setLocale('de');
  const activity = [recordOf({ type: 'buy', timestamp: at(2026, 4, 20, 8, 0) })];
  expect(groupByDay(activity, new Date(2026, 11, 27).getTime())[0]?.label).toBe('20. Mai');
});

// A missing price is written as 0¢. redeemAll takes the default branch, so its amount is 0
// although the record holds 20.
it.each([
  [{ type: 'buy' }, 'BUY', 20, '$20.00 on Yes at 41.5¢'],
  [{ type: 'buy', price: undefined }, 'BUY', 20, '$20.00 on Yes at 0¢'],
  [{ type: 'sell' }, 'SELL', 20, 'Cashed out at 41.5¢'],
  [{ type: 'claimWinnings' }, 'CLAIM', 20, 'Claimed winnings'],
  [{ type: 'redeemAll' }, 'CLAIM', 0, 'Claimed winnings'],
])('describes %o', (entry, type, amountUsd, detail) => {
  expect(toTransactionRow(recordOf(entry))).toMatchObject({ type, amountUsd, detail });
});

// The slash is escaped too, so the slug stays one path segment. Without an event slug, the
// market's slug takes its place.
it.each([
  { known: { providerId: 'polymarket', slug: 'market', eventSlug: 'a b/c' }, url: /\/event\/a%20b%2Fc$/ },
  { known: { providerId: 'polymarket', slug: 'market' }, url: /\/event\/market$/ },
  { known: { providerId: 'another', slug: 'market' }, url: /^undefined$/ },
])("links to the venue's page of $known", ({ known, url }) => {
  expect(String(getPolymarketActivityUrl(known))).toMatch(url);
});

it('calculates the profit of positions', () => {
  const held = (initialValue: number, currentValue: number) => ({ initialValue, currentValue }) as never;
  expect(getPositionsPnl([])).toEqual({ amount: 0 });
  expect(getPositionsPnl([held(20, 19.999)]).amount).toBe(0);
  // The values sum to 35 and the costs to 40: a loss of 5, which is 12.5 percent of 40.
  expect(getPositionsPnl([held(10, 15), held(30, 20)])).toEqual({ amount: -5, percent: -12.5 });
});

// Fractions of a cent are cut, but the last sum, just below 164.46 by a floating-point error, must
// not lose a cent.
it.each([
  [164.456, '$164.45'],
  [164.46, '$164.46'],
  [0.1 + 0.2, '$0.30'],
  [100.1 + 64.36 - 0.000_000_000_01, '$164.46'],
])('shows %s dollars as %s, which is never more than can be withdrawn', (dollars, text) => {
  expect(formatFunds(dollars)).toBe(text);
});

it('scrolls a chip into view with its neighbours', () => {
  const chipLayouts = new Map([0, 90, 180].map((x, index) => [index, { x, width: 80 }]));
  const scrollTo = (selectedIndex: number, viewportWidth: number) =>
    calculateChipScrollX({ selectedIndex, chipCount: 3, chipLayouts, viewportWidth });
  // The middle of chip 1 is at 90 + 40 = 130, and 130 - 100 = 30 centres it in a width of 200.
  // With 400 the result would be negative, so 0 is expected.
  expect([scrollTo(1, 200), scrollTo(1, 400), scrollTo(2, 100)]).toEqual([30, 0, 170]);
  expect(scrollTo(0, 0)).toBeNull();
  chipLayouts.delete(0);
  expect(scrollTo(1, 200)).toBeNull();
});
