import type { Candle } from '@nembra/api-platform-client';

/** Candles of one market and interval, oldest first. */
export type CandleSet = { symbol: string; interval: string; candles: readonly Candle[] };

/** Describes the series that the page currently shows. */
export type ShownSeries = { symbol: string; interval: string; firstTime: number; count: number; lastTime: number };

export const CANDLE_DATA_SOURCE = 'perps';

/**
 * The message that makes the page show `next`, and the series that it then shows. Only a continued series is sent in
 * parts.
 */
export function describeCandles(
  shown: ShownSeries | undefined,
  next: CandleSet | undefined,
  visibleCandleCount: number,
): { message: object; shown: ShownSeries | undefined } {
  const last = next?.candles.at(-1);
  if (!next || !last) return { message: { type: 'CLEAR_DATA' }, shown: undefined };
  const { symbol, interval, candles } = next;
  const firstTime = candles[0]?.time ?? 0;
  const now: ShownSeries = { symbol, interval, firstTime, count: candles.length, lastTime: last.time };
  const isSame = shown?.symbol === symbol && shown.interval === interval && shown.firstTime === firstTime;
  const added = isSame ? now.count - shown.count : undefined;
  if (added !== 0 && added !== 1) {
    const data = { symbol, interval, candles };
    const source = CANDLE_DATA_SOURCE;
    return { message: { type: 'SET_CANDLESTICK_DATA', data, source, visibleCandleCount, interval }, shown: now };
  }
  const message = {
    type: 'UPDATE_LAST_CANDLE',
    candles: candles.slice(-1 - added),
    isNewBar: added === 1,
    previousCandleCount: shown?.count,
    nextCandleCount: now.count,
    previousLastTime: shown?.lastTime,
    nextLastTime: now.lastTime,
  };
  return { message, shown: now };
}
