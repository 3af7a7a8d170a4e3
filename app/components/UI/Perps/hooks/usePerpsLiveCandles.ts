/*
 * Subscribes to a market's candles and merges data and failures into one told value, from which
 * the result and its loading flag are derived.
 */
import type { CandlePeriod, PerpsCandleData, TimeDuration } from '@nembra/perps-controller';
import { useStreamValue } from './useStreamValue';

type Told = { data?: PerpsCandleData; error?: Error };

/** A market's candles, including the current one. An `error` means that live candles have ended. */
export function usePerpsLiveCandles({
  symbol,
  interval,
  duration,
  throttleMs = 1_000,
}: {
  symbol: string;
  interval: CandlePeriod;
  /** The length of history to load. */
  duration?: TimeDuration;
  throttleMs?: number;
}): { candleData: PerpsCandleData | null; isLoading: boolean; error: Error | null } {
  // Holds every option that the subscription below uses. An empty symbol gives no key.
  const key = symbol ? [symbol, interval, duration, throttleMs].join('|') : undefined;
  const { data, error } =
    useStreamValue<Told>('market', key, ({ candles }, tell) => {
      // Each told value replaces the one before, so the last candles are kept here and sent along
      // with an error. The chart stays filled after a failure.
      let last: PerpsCandleData | undefined;
      return candles.subscribe({
        symbol,
        interval,
        duration,
        throttleMs,
        callback: (candleData) => {
          last = candleData;
          tell({ data: last });
        },
        onError: (failure) => tell({ data: last, error: failure }),
      });
    }) ?? {};
  // An empty candle list still counts as loading, unless an error has arrived.
  return { candleData: data ?? null, isLoading: !data?.candles.length && !error, error: error ?? null };
}
