/*
 * Checks the rules of the live chart without rendering anything: which prices a series takes,
 * which command the page gets, how its messages are read, and how a market's period and countdown
 * are derived. Times are fixed and the current time is passed in, so the results do not depend on
 * the clock. Where a function promises to hand back the same object, the checks use toBe, since an
 * equal copy would not do.
 */
import { expect, it } from 'vitest';
import { describeSeries } from './describeSeries';
import { type LiveSeries, startLiveSeries, takeTick } from './livePoints';
import { parseWebViewMessage } from './parseWebViewMessage';
import { getStretch, getStretchPhase } from './stretch';
import { formatTimeLeft } from './useCountdown';

/**
 * A whole number of seconds, so END / 1000 is the exact time of a point.
 */
const END = 1_800_000_300_000;
/**
 * The period lasts five minutes, and now lies one second before its end, so a price that is taken
 * leaves the series open.
 */
const market = { marketId: 'a', liveStartMs: END - 300_000, liveEndMs: END, now: END - 1000 };
const tick = (beforeEndMs: number, price = 1) => ({ timestamp: END - beforeEndMs, price });

// Both ends of the period belong to it, so these rows miss by one millisecond: 300_001 before the
// end is 1 before the start, and -1 is 1 after the end.
it.each([
  ['before the start', tick(300_001), {}],
  ['a millisecond after the end', tick(-1), {}],
  ['of another market', tick(5000), { marketId: 'b' }],
  ['without a time', { timestamp: Number.NaN, price: 1 }, {}],
  ['without a price', { timestamp: END - 5000, price: Number.NaN }, {}],
])('ignores a price %s', (_, update, other) => {
  const series = startLiveSeries('a');
  expect(takeTick(series, update, { ...market, ...other })).toBe(series);
});

it('closes with the first price that arrives after the end of the period', () => {
  const live = takeTick(startLiveSeries('a'), tick(2000, 5), market);
  expect(live).toMatchObject({ price: 5, isWaiting: false, isClosed: false });
  // A price stamped exactly at the end still counts. The series closes because now has reached
  // liveEndMs, not because of the price's own time.
  const closed = takeTick(live, tick(0, 6), { ...market, now: END });
  expect(closed).toMatchObject({ price: 6, isClosed: true });
  expect(takeTick(closed, tick(0, 7), { ...market, now: END })).toBe(closed);
});

it('keeps one point per second, sorted by time, and ignores averaged prices that are not newer', () => {
  const take = (isAveraged: boolean, ...ticks: ReturnType<typeof tick>[]) =>
    ticks.reduce((series: LiveSeries, one) => takeTick(series, one, { ...market, isAveraged }), startLiveSeries('a'));
  const second = END / 1000;
  // The last three seconds get one point each. The prices at 1000 and 900 ms before the end both
  // fall into second - 1, where 2 gives way to 4 and then to 5, the last to arrive. The price at
  // 2000 arrives late and is sorted in between.
  expect(take(false, tick(3000, 1), tick(1000, 2), tick(2000, 3), tick(900, 4), tick(1000, 5)).points).toEqual([
    { time: second - 3, value: 1 },
    { time: second - 2, value: 3 },
    { time: second - 1, value: 5 },
  ]);
  // The repeated time and the older one are dropped. The price at 2999 is one millisecond newer
  // than the first, so it is taken, but it falls into the same second and replaces value 1.
  expect(take(true, tick(3000, 1), tick(3000, 2), tick(4000, 3), tick(2999, 4)).points).toEqual([
    { time: second - 3, value: 4 },
  ]);
});

it('sends the page only what is new, or everything if the series has changed', () => {
  const [first, second, third] = [1, 2, 3].map((time) => ({ time, value: time }));
  const series = { key: 'a', from: 0, to: 300, target: 2, points: [first!, second!] };
  const whole = { type: 'SET_SERIES', payload: { from: 0, to: 300, target: 2, points: series.points } };
  expect(describeSeries(undefined, series)).toEqual(whole);
  expect(describeSeries(series, series)).toBeUndefined();
  const longer = { ...series, points: [...series.points, third!] };
  // The second point is sent again although the page has it, because its value may have changed
  // within that second.
  expect(describeSeries(series, longer)).toEqual({ type: 'ADD_POINTS', payload: { points: [second, third] } });
  // The new list ends at 2, before the shown 3. Points cannot be taken back by adding, so the
  // whole series is sent.
  expect(describeSeries(longer, series)).toEqual(whole);
  for (const other of [{ key: 'b' }, { target: 3 }, { to: 600 }]) {
    expect(describeSeries(series, { ...longer, ...other })).toMatchObject({ type: 'SET_SERIES' });
  }
});

it.each([
  ['CHART_READY', null],
  [null, null],
  [{ type: 7 }, null],
  [{ type: 'toString' }, null],
  [{ type: 'ERROR' }, { type: 'ERROR', payload: { message: 'Unknown error' } }],
  [{ type: 'HOVER' }, { type: 'HOVER', payload: null }],
  [
    { type: 'WINDOW_CHANGE', payload: { secs: '9' } },
    { type: 'WINDOW_CHANGE', payload: { secs: '9' } },
  ],
  [
    { type: 'MODE_CHANGE', payload: {} },
    { type: 'MODE_CHANGE', payload: { mode: 'line' } },
  ],
  [
    { type: 'SERIES_TOGGLE', payload: { id: '', visible: false } },
    { type: 'SERIES_TOGGLE', payload: { id: '', visible: false } },
  ],
  [{ type: 'PERF' }, { type: 'PERF', payload: { renderMs: 0, points: 0 } }],
])('parses the page’s message %j as %j', (sent, read) => {
  expect(parseWebViewMessage(sent)).toEqual(read);
});

it('reads the coin and the period of a market, and nothing from other kinds of markets', () => {
  const series = [{ id: '1', slug: 'btc-up-or-down-5m' }];
  const dates = { startTime: '2026-12-27T15:20:00Z', endDate: '2026-12-27T15:25:00Z' };
  const startMs = Date.parse(dates.startTime);
  const stretch = { coin: 'BTC', variant: 'fiveminute', startMs, endMs: startMs + 300_000 };
  expect(getStretch({ series, ...dates })).toEqual(stretch);
  // Without a start time the length is NaN, which matches no variant.
  expect(getStretch({ series, endDate: dates.endDate })).toBeUndefined();
  expect(getStretch({ series: [{ id: '1', slug: 'nfl-2026' }], ...dates })).toBeUndefined();
  const phases = [startMs - 1, startMs, startMs + 299_999, startMs + 300_000].map((now) =>
    getStretchPhase(stretch, now),
  );
  expect(phases).toEqual(['coming', 'live', 'live', 'ended']);
  // Parts of a second round up, so 1 ms left reads 0:01, and a negative rest stays at 0:00.
  expect([-5, 1, 61_000, 3_661_000].map(formatTimeLeft)).toEqual(['0:00', '0:01', '1:01', '1:01:01']);
});
