import type { Candle } from '@nembra/api-platform-client';

/** Candles that came by themselves, and when. */
export type LiveCandles = { seriesKey: string; candles: { candle: Candle; receivedAt: number }[] };

/** Keeps the newest state of each interval, from the oldest on. */
export function addLiveCandle(
  known: LiveCandles | undefined,
  seriesKey: string,
  candle: Candle,
  now: number,
): LiveCandles {
  const own = known?.seriesKey === seriesKey ? known.candles : [];
  // One that comes late would take away what has followed it.
  if (known && own.some((one) => one.candle.time > candle.time)) return known;
  const earlier = own.filter((one) => one.candle.time < candle.time);
  return { seriesKey, candles: [...earlier, { candle, receivedAt: now }] };
}

/**
 * The fetched candles, continued by those that came since. One of another series is left out, and so is one after a gap:
 * the next fetch fills it.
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
