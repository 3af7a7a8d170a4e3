import type { Candle } from '@nembra/api-platform-client';
import { expect, it } from 'vitest';
import { addLiveCandle, mergeLiveCandles } from './mergeLiveCandles';
import { chooseMovingAverages } from './movingAverages';
import { getAdvancedChartVisibilityTraceRequest } from './useChartTrace';

const candle = (time: number, close = 2): Candle => ({ time, open: 2, high: 9, low: 1, close, volume: 5 });
const fetched = [candle(10), candle(20)];
const series = { fetched, fetchedAt: 100, seriesKey: 'eth', intervalMs: 10 };

it.each([
  { what: 'continues the last candle', live: [candle(20, 3)], closes: [2, 3] },
  { what: 'keeps how an interval ended', live: [candle(20, 3), candle(30, 4)], closes: [2, 3, 4] },
  { what: 'keeps the newest when an older one comes late', live: [candle(30, 4), candle(20, 3)], closes: [2, 2, 4] },
  { what: 'leaves a gap to the next fetch', live: [candle(40, 4)], closes: [2, 2] },
  { what: 'does not change the past', live: [candle(10, 7)], closes: [2, 2] },
])('$what', ({ live, closes }) => {
  const known = live.reduce<ReturnType<typeof addLiveCandle> | undefined>(
    (all, next) => addLiveCandle(all, 'eth', next, 200),
    undefined,
  );
  expect(mergeLiveCandles({ ...series, live: known }).map(({ close }) => close)).toEqual(closes);
});

it('ignores live candles of other series, and those older than the fetch', () => {
  expect(mergeLiveCandles({ ...series, live: addLiveCandle(undefined, 'btc', candle(20, 3), 200) })).toEqual(fetched);
  expect(mergeLiveCandles({ ...series, live: addLiveCandle(undefined, 'eth', candle(20, 3), 50) })).toEqual(fetched);
});

it('reports which moving averages a choice has switched, and leaves other indicators', () => {
  expect(chooseMovingAverages(['MA20', 'RSI', 'MA50'], ['MA50', 'MA7'])).toEqual({
    indicators: ['RSI', 'MA50', 'MA7'],
    toggled: [
      { name: 'MA20', isOn: false },
      { name: 'MA7', isOn: true },
    ],
  });
});

it.each([
  [null, 'a|1h|1w|usd', 'Initial'],
  ['a|1h|1w|usd', 'a|4h|1m|usd', 'Time Range'],
  ['a|1h|1w|usd', 'a|4h|1m|eur', 'Initial'],
  ['a|1h|1w|usd', 'b|4h|1m|usd', 'Initial'],
])('traces the change from %s to %s as %s', (previous, next, kind) => {
  expect(getAdvancedChartVisibilityTraceRequest(previous, next).name).toContain(kind);
});
