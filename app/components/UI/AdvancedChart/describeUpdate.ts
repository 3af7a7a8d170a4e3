import type { Candle } from '@nembra/api-platform-client';
import type { ChartMessage } from './types';

export type SentSeries = { seriesKey: string | undefined; bars: readonly Candle[] };

const COMPARED = ['time', 'close', 'high', 'low', 'volume'] as const;

/** What the page has to hear so that it shows `next`. A series that has changed otherwise than at its end is sent whole. */
export function describeUpdate(
  sent: SentSeries | undefined,
  next: SentSeries,
  /** How many candles a new series begins with in sight. */
  visibleCount?: number,
): ChartMessage[] {
  const { bars, seriesKey } = next;
  const last = bars.at(-1);
  const lastSent = sent?.bars.at(-1);
  if (!last) return [];
  const isContinued =
    sent &&
    lastSent &&
    sent.seriesKey === seriesKey &&
    Math.abs(bars.length - sent.bars.length) <= 1 &&
    // A list that keeps its length drops its oldest candle with each new one.
    (last.time === lastSent.time || bars.at(-2)?.time === lastSent.time);
  if (!isContinued)
    return [{ type: 'RESET' }, { type: 'SET_OHLCV_DATA', payload: { bars, ...(visibleCount && { visibleCount }) } }];
  const hasChanged = COMPARED.some((field) => last[field] !== lastSent[field]);
  if (!hasChanged) return [];
  // The candle before a new one may have ended otherwise than was last told.
  const ended = last.time === lastSent.time ? undefined : bars.at(-2);
  return [...(ended ? [ended] : []), last].map((bar) => ({ type: 'REALTIME_UPDATE', payload: { bar } }));
}
