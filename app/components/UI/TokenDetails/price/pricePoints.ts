export type PricePoint = readonly [timeMs: number, price: number];

const MOST_POINTS = 100;

/** Thins the points to the number worth drawing. The first and the last one stay. */
export function distributeDataPoints(points: readonly PricePoint[]): readonly PricePoint[] {
  if (points.length <= MOST_POINTS) return points;
  const step = (points.length - 1) / (MOST_POINTS - 1);
  return Array.from({ length: MOST_POINTS }, (_, index) => points[Math.round(index * step)]!);
}

/** Index of the point nearest to a time, the later one of two equally near; -1 without points. */
export function findNearestIndex(prices: readonly PricePoint[], target: number): number {
  if (prices.length === 0) return -1;
  let low = 0;
  let high = prices.length - 1;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (prices[middle]![0] < target) low = middle + 1;
    else high = middle;
  }
  const distance = (index: number) => Math.abs(prices[index]![0] - target);
  return low > 0 && distance(low - 1) < distance(low) ? low - 1 : low;
}

/** Index of the point at a touch position, on a chart that spans the time from the first point to the last. */
export function findIndexAtPosition(prices: readonly PricePoint[], position: number, width: number): number {
  const first = prices[0]?.[0] ?? 0;
  const last = prices.at(-1)?.[0] ?? 0;
  const share = width > 0 ? Math.min(Math.max(position / width, 0), 1) : 0;
  return findNearestIndex(prices, first + share * (last - first));
}
