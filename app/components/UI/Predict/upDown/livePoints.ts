import { correctedNow } from '@nembra/controller-host';
import type { CryptoPriceUpdate } from '@nembra/predict-controller';
import { getTimestampInMs } from '../queries/timestamps';

/** `time` is in whole seconds. */
export type LivelinePoint = { time: number; value: number };

/** The live prices of one market. */
export type LiveSeries = {
  marketId: string;
  /** In the order of their times. */
  points: readonly LivelinePoint[];
  price?: number;
  /** No price has come yet. */
  isWaiting: boolean;
  /** Its time is over: nothing changes any more. */
  isClosed: boolean;
  /** Of the last mean price. */
  averagedMs?: number;
};

/** Longer than any stretch that is drawn second by second. */
const KEPT_SECONDS = 4 * 3600;

/** Prices of the same second are one point, the latest of them. */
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

/** The series with one price more, or the same series where the price is none of its own. */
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
  // A mean price that does not advance says nothing new.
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
