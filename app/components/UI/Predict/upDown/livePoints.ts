import { correctedNow } from '@nembra/controller-host';
import type { CryptoPriceUpdate } from '@nembra/predict-controller';
import { getTimestampInMs } from '../queries/timestamps';

/** `time` is in whole seconds. */
export type LivelinePoint = { time: number; value: number };

/** The live prices of one market. */
export type LiveSeries = {
  marketId: string;
  /** Sorted by time. */
  points: readonly LivelinePoint[];
  price?: number;
  /** True until the first price arrives. */
  isWaiting: boolean;
  /** True once the period has ended, after which nothing changes. */
  isClosed: boolean;
  /** The time of the last averaged price. */
  averagedMs?: number;
};

/** Longer than any period that is drawn second by second. */
const KEPT_SECONDS = 4 * 3600;

/** Prices of the same second share one point, which holds the latest of them. */
export const getLivePointTime = (timestampMs: number) => Math.floor(timestampMs / 1000);

export function mergeLivelinePoints(points: readonly LivelinePoint[], point: LivelinePoint): LivelinePoint[] {
  const before = points.filter(({ time }) => time < point.time);
  return [...before, point, ...points.slice(before.length).filter(({ time }) => time > point.time)];
}

export const trimLivePoints = (points: readonly LivelinePoint[], time: number) =>
  points[0] && points[0].time < time - KEPT_SECONDS ? points.filter((one) => one.time >= time - KEPT_SECONDS) : points;

export const startLiveSeries = (marketId: string): LiveSeries => ({
  marketId,
  points: [],
  isWaiting: true,
  isClosed: false,
});

/** Adds a price to the series. Returns the same object if the price does not belong to it. */
export function takeTick(
  series: LiveSeries,
  { price, timestamp }: Pick<CryptoPriceUpdate, 'price' | 'timestamp'>,
  {
    marketId,
    liveStartMs,
    liveEndMs,
    isAveraged = false,
    now = correctedNow(),
  }: { marketId: string; liveStartMs?: number; liveEndMs?: number; isAveraged?: boolean; now?: number },
): LiveSeries {
  if (series.marketId !== marketId || series.isClosed) return series;
  const timeMs = getTimestampInMs(timestamp);
  if (!Number.isFinite(timeMs) || !Number.isFinite(price)) return series;
  // An averaged price with the same or an older time is a repetition.
  if (isAveraged && series.averagedMs !== undefined && timeMs <= series.averagedMs) return series;
  if (liveStartMs !== undefined && timeMs < liveStartMs) return series;
  if (liveEndMs !== undefined && timeMs > liveEndMs) return series;

  const point = { time: getLivePointTime(timeMs), value: price };
  const last = series.points.at(-1);
  const points =
    last && point.time <= last.time ? mergeLivelinePoints(series.points, point) : [...series.points, point];
  return {
    marketId,
    points: trimLivePoints(points, point.time),
    price,
    isWaiting: false,
    isClosed: liveEndMs !== undefined && now >= liveEndMs,
    ...(isAveraged && { averagedMs: timeMs }),
  };
}
