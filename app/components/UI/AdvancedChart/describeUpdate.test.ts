import type { Candle } from '@nembra/api-platform-client';
import { expect, it } from 'vitest';
import { hexToRgba } from './colors';
import { describeUpdate } from './describeUpdate';

const candle = (time: number, close = 2): Candle => ({ time, open: 2, high: 9, low: 1, close, volume: 5 });
const series = (from: number, to: number) => Array.from({ length: to - from }, (_, index) => candle(from + index));

const sent = { seriesKey: 'eth', bars: series(0, 10) };

it.each([
  { what: 'the same', next: sent, types: [] },
  { what: 'a moved price', next: { ...sent, bars: [...series(0, 9), candle(9, 3)] }, types: ['REALTIME_UPDATE'] },
  // The previous candle may have changed since it was last sent.
  { what: 'a new candle', next: { ...sent, bars: series(0, 11) }, types: ['REALTIME_UPDATE', 'REALTIME_UPDATE'] },
  {
    what: 'a bounded list that moved on',
    next: { ...sent, bars: series(1, 11) },
    types: ['REALTIME_UPDATE', 'REALTIME_UPDATE'],
  },
  { what: 'three new candles', next: { ...sent, bars: series(0, 13) }, types: ['RESET', 'SET_OHLCV_DATA'] },
  { what: 'another series', next: { ...sent, seriesKey: 'btc' }, types: ['RESET', 'SET_OHLCV_DATA'] },
  { what: 'another time', next: { ...sent, bars: series(50, 60) }, types: ['RESET', 'SET_OHLCV_DATA'] },
  { what: 'nothing', next: { ...sent, bars: [] }, types: [] },
])('updates the page for $what', ({ next, types }) => {
  expect(describeUpdate(sent, next).map(({ type }) => type)).toEqual(types);
});

it.each([
  ['#abc', 0.3, 'rgba(170, 187, 204, 0.3)'],
  ['#aabbccdd', 1, 'rgba(170, 187, 204, 1)'],
  ['red', 1, 'red'],
])('gives %s an opacity', (color, alpha, drawn) => {
  expect(hexToRgba(color, alpha)).toBe(drawn);
});
