import { expect, it } from 'vitest';
import { type CandleSet, describeCandles, type ShownSeries } from './describeCandles';

const series = (from: number, to: number, symbol = 'BTC'): CandleSet => ({
  symbol,
  interval: '1h',
  candles: Array.from({ length: to - from }, (_, at) => ({
    time: from + at,
    open: 2,
    high: 9,
    low: 1,
    close: 2,
    volume: 5,
  })),
});

it('sends only the last candles of a continued series, and the whole of any other', () => {
  let shown: ShownSeries | undefined;
  const hear = (next: CandleSet | undefined) => {
    const update = describeCandles(shown, next, 45);
    shown = update.shown;
    return update.message;
  };
  expect(hear(series(0, 10))).toMatchObject({ type: 'SET_CANDLESTICK_DATA', visibleCandleCount: 45 });
  expect(hear(series(0, 10))).toMatchObject({ type: 'UPDATE_LAST_CANDLE', isNewBar: false, candles: [{ time: 9 }] });
  expect(hear(series(0, 11))).toMatchObject({
    type: 'UPDATE_LAST_CANDLE',
    isNewBar: true,
    candles: [{ time: 9 }, { time: 10 }],
  });
  expect(hear(series(0, 13))).toMatchObject({ type: 'SET_CANDLESTICK_DATA' });
  // A list with a fixed length has dropped its oldest candle.
  expect(hear(series(1, 14))).toMatchObject({ type: 'SET_CANDLESTICK_DATA' });
  expect(hear(series(1, 14, 'ETH'))).toMatchObject({ type: 'SET_CANDLESTICK_DATA' });
  expect(hear(undefined)).toEqual({ type: 'CLEAR_DATA' });
  expect(hear(series(1, 14, 'ETH'))).toMatchObject({ type: 'SET_CANDLESTICK_DATA' });
});
