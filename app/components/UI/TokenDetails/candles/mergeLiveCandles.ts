import type { Candle } from '@nembra/api-platform-client';

/** Candles pushed by the service, with the time at which each arrived. */
export type LiveCandles = { seriesKey: string; candles: { candle: Candle; receivedAt: number }[] };

/** Keeps the latest state of each interval, oldest first. */
export function addLiveCandle(
  known: LiveCandles | undefined,
  seriesKey: string,
  candle: Candle,
  now: number,
): LiveCandles {
  const own = known?.seriesKey === seriesKey ? known.candles : [];
  // A late candle would remove the newer ones.
  if (known && own.some((one) => one.candle.time > candle.time)) return known;
  const earlier = own.filter((one) => one.candle.time < candle.time);
  return { seriesKey, candles: [...earlier, { candle, receivedAt: now }] };
}

/**
 * Continues the fetched candles with the live ones. Candles of another series are ignored, and so are those after a
 * gap, which the next fetch fills.
 */
export function mergeLiveCandles({
  fetched,
  fetchedAt,
  live,
  seriesKey,
  intervalMs,
}: {
  fetched: readonly Candle[];
  fetchedAt: number;
  live: LiveCandles | undefined;
  seriesKey: string;
  intervalMs: number;
}): readonly Candle[] {
  if (live?.seriesKey !== seriesKey || fetched.length === 0) return fetched;
  const merged = [...fetched];
  for (const { candle, receivedAt } of live.candles) {
    const last = merged.at(-1)!;
    if (candle.time === last.time && receivedAt >= fetchedAt) merged[merged.length - 1] = candle;
    else if (candle.time === last.time + intervalMs) merged.push(candle);
  }
  return merged;
}
