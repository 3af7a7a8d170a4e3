/*
 * Holds the sparkline's geometry, in two stages. First the points are filtered, sorted, filled up
 * on the left and thinned out, and a padded price range is taken from them. Then worklets turn
 * time and price into coordinates and join these into a line path, from which the area path is
 * made. Both stages measure time in seconds, and the end of the window is the latest point.
 */
import type { LivelinePoint } from '../livePoints';

export const SPARKLINE_WIDTH = 280;
export const SPARKLINE_HEIGHT = 64;
export const SPARKLINE_CONTENT_INSET = { top: 6, bottom: 6 } as const;
export const SPARKLINE_WINDOW_SECS = 60;
/** Points closer together than this are drawn as one. */
export const SPARKLINE_MIN_SCREEN_POINT_GAP = 2;

/**
 * Applies when a caller gives no window. It differs from SPARKLINE_WINDOW_SECS, the default of
 * getSparklineX, so pass the same window to both stages.
 */
const DEFAULT_WINDOW_SECS = 30;
const MOST_POINTS = 90;
const MOST_EARLIER = 24;
/** If the first point is this close to the start of the window, the window counts as filled. */
const COVERED_SECS = 0.75;
const MOST_LEAD_SECS = 4;

export type SparklineRange = { yMin: number; yMax: number };

/** The points to draw. If the left part of the window is empty, older points are moved into it. */
export function getSparklineDisplayPoints(
  points: readonly LivelinePoint[],
  windowSecs = DEFAULT_WINDOW_SECS,
  fitsToWindow = false,
): LivelinePoint[] {
  // The filter creates a new array, so sorting it does not reorder the caller's points.
  const usable = points
    .filter(({ time, value }) => Number.isFinite(time) && Number.isFinite(value) && time > 0)
    .sort((one, other) => one.time - other.time);
  const latest = usable.at(-1);
  if (!latest) return [];
  const start = latest.time - windowSecs;
  const inside = usable.filter(({ time }) => time >= start);
  if (fitsToWindow) {
    // With fewer than two points inside the window, older ones are used too, since a line needs
    // two ends.
    const taken = inside.length < 2 ? usable : inside;
    return taken.length < 2 ? taken : fitSparklinePointsToWindow(downsampleSparklinePoints(taken), windowSecs);
  }
  if (usable.length < 2) return usable;
  // The latest point lies inside its own window, so there is at least one element here.
  const first = inside[0]!.time;
  if (first - start <= COVERED_SECS) return downsampleSparklinePoints(inside);
  // Takes the newest of the older points, at most 24, so that a long history does not crowd the
  // empty part.
  const earlier = usable.slice(0, usable.length - inside.length).slice(-MOST_EARLIER);
  if (earlier.length === 0) return downsampleSparklinePoints(inside.length >= 2 ? inside : usable.slice(-2));
  // Leaves a gap between the moved points and the first real one. With a window from 100 to 130
  // and the first point at 104, the lead is 2 and the moved points end at 102.
  const lead = Math.min(MOST_LEAD_SECS, (first - start) / 2);
  const leadEnd = Math.max(start, first - lead);
  // Spreads the older points evenly from the start to leadEnd. Their values stay, but their times
  // no longer tell when the prices were seen. A single one goes to the start, which also avoids
  // dividing by zero.
  const squeezed = earlier.map(({ value }, index) => ({
    time: earlier.length === 1 ? start : start + (index / (earlier.length - 1)) * (leadEnd - start),
    value,
  }));
  return downsampleSparklinePoints([...squeezed, ...inside]);
}

/** Thins out a long line evenly, and keeps both ends. */
function downsampleSparklinePoints(points: readonly LivelinePoint[]): LivelinePoint[] {
  if (points.length <= MOST_POINTS) return [...points];
  // The step is a fraction and each index is rounded. For 500 points it is 499 / 89, about 5.6, so
  // index 0 gives the first point and index 89 the last.
  const step = (points.length - 1) / (MOST_POINTS - 1);
  return Array.from({ length: MOST_POINTS }, (_, index) => points[Math.round(index * step)]!);
}

/** Stretches or compresses a line so that it fills the window up to its last point. */
function fitSparklinePointsToWindow(points: readonly LivelinePoint[], windowSecs: number): LivelinePoint[] {
  const [first, last] = [points[0]!.time, points.at(-1)!.time];
  // Points that share one time have no span to scale, and the division below would fail.
  if (last === first) return [...points];
  return points.map(({ time, value }) => ({
    time: last - ((last - time) / (last - first)) * windowSecs,
    value,
  }));
}

/** The price range of the chart. A single spike does not flatten the rest of the line. */
export function getSparklineRange(points: readonly LivelinePoint[], targetPrice?: number): SparklineRange {
  const values = points
    .map(({ value }) => value)
    .filter(Number.isFinite)
    .sort((one, other) => one - other);
  // From eight values on, the range comes from the values at about 15% and 85% of the sorted list
  // and the latest price. The latest is added so that the end of the line stays visible even
  // during a spike.
  const last = values.length - 1;
  const latest = points.at(-1)?.value;
  const candidates =
    values.length >= 8
      ? [
          values[Math.floor(last * 0.15)]!,
          values[Math.ceil(last * 0.85)]!,
          ...(Number.isFinite(latest) ? [latest!] : []),
        ]
      : values;
  // The target widens the range, so its line is inside the chart even when it is far from the
  // prices.
  const all = Number.isFinite(targetPrice) ? [...candidates, targetPrice!] : candidates;
  // Without any value the range is based on 0 to 1, so that callers get finite limits.
  const [low, high] = all.length > 0 ? [Math.min(...all), Math.max(...all)] : [0, 1];
  // Equal prices get a fixed padding of 1, since 12% of nothing would leave a range without
  // height.
  const pad = high === low ? 1 : (high - low) * 0.12;
  return { yMin: low - pad, yMax: high + pad };
}

// The functions below run on the UI thread, and may only use their arguments, constants and other such functions.

export function getSparklineX(time: number, now: number, windowSecs = SPARKLINE_WINDOW_SECS): number {
  'worklet';
  // With now at 130 and a window of 60, the time 100 is halfway and gives 140. Times outside the
  // window are clamped to its edges.
  const x = ((time - (now - windowSecs)) / windowSecs) * SPARKLINE_WIDTH;
  return Math.min(SPARKLINE_WIDTH, Math.max(0, x));
}

export function getSparklineYWorklet(value: number, yMin: number, yMax: number): number {
  'worklet';
  if (yMax === yMin) return SPARKLINE_HEIGHT / 2;
  const inner = SPARKLINE_HEIGHT - SPARKLINE_CONTENT_INSET.top - SPARKLINE_CONTENT_INSET.bottom;
  // The y axis points down, so yMax lands at 6 and yMin at 58. In a range from 0 to 10, the price
  // 5 gives 6 + 0.5 * 52 = 32. Prices beyond the range stay on its edge.
  return SPARKLINE_CONTENT_INSET.top + Math.min(1, Math.max(0, (yMax - value) / (yMax - yMin))) * inner;
}

export function buildSmoothLinePath(
  points: readonly LivelinePoint[],
  now: number,
  windowSecs: number,
  yMin: number,
  yMax: number,
  smoothValue: number,
): string {
  'worklet';
  if (points.length < 2) return '';
  const kept: { x: number; y: number }[] = [];
  for (const { time, value } of points) {
    const place = { x: getSparklineX(time, now, windowSecs), y: getSparklineYWorklet(value, yMin, yMax) };
    const last = kept[kept.length - 1];
    // A point too close to the last kept one takes its place, so the newest price of a cluster is
    // the one that remains.
    if (last && place.x - last.x < SPARKLINE_MIN_SCREEN_POINT_GAP) kept[kept.length - 1] = place;
    else kept.push(place);
  }
  if (kept.length < 2) return '';
  const head = kept[kept.length - 1]!;
  // The end of the line follows the animated value. This must come before the extension below,
  // which copies the height.
  head.y = getSparklineYWorklet(smoothValue, yMin, yMax);
  const edge = getSparklineX(now, now, windowSecs);
  // If the last point lies left of the current time, a flat piece leads to the right edge. The
  // small tolerance avoids an extra piece of almost no length.
  if (edge > head.x + 0.1) kept.push({ x: edge, y: head.y });
  let path = `M${kept[0]!.x},${kept[0]!.y}`;
  for (let index = 1; index < kept.length; index++) {
    const [from, to] = [kept[index - 1]!, kept[index]!];
    // Both control points lie halfway across, one at the height of each end. The curve is
    // therefore level at every point and does not swing above or below the two prices it joins.
    const middle = from.x + (to.x - from.x) / 2;
    path += ` C${middle},${from.y} ${middle},${to.y} ${to.x},${to.y}`;
  }
  return path;
}

export function buildSmoothAreaPath(
  points: readonly LivelinePoint[],
  now: number,
  windowSecs: number,
  linePath: string,
): string {
  'worklet';
  const first = points[0];
  if (linePath === '' || !first) return '';
  const [start, end] = [getSparklineX(first.time, now, windowSecs), getSparklineX(now, now, windowSecs)];
  // Starts on the bottom edge, replaces the M of the line path with an L so that the outline
  // continues along it, then drops to the bottom and closes. A line from 0,58 becomes M0,64 L0,58
  // and so on.
  return `M${start},${SPARKLINE_HEIGHT} L${linePath.slice(1)} L${end},${SPARKLINE_HEIGHT} Z`;
}
