import type { Candle } from '@nembra/api-platform-client';
import type { ChartMessage } from './types';

export type SentSeries = { seriesKey: string | undefined; bars: readonly Candle[] };

const COMPARED = ['time', 'close', 'high', 'low', 'volume'] as const;

/** The messages that make the page show `next`. A series that changed anywhere except at its end is sent completely. */
export function describeUpdate(
  sent: SentSeries | undefined,
  next: SentSeries,
  /** Number of candles that are visible when a new series is shown. */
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
    // A list with a fixed length drops its oldest candle with each new one.
    (last.time === lastSent.time || bars.at(-2)?.time === lastSent.time);
  if (!isContinued)
    return [{ type: 'RESET' }, { type: 'SET_OHLCV_DATA', payload: { bars, ...(visibleCount && { visibleCount }) } }];
  const hasChanged = COMPARED.some((field) => last[field] !== lastSent[field]);
  if (!hasChanged) return [];
  // The previous candle may have changed since it was last sent.
  const ended = last.time === lastSent.time ? undefined : bars.at(-2);
  return [...(ended ? [ended] : []), last].map((bar) => ({ type: 'REALTIME_UPDATE', payload: { bar } }));
}
