import type { VornPriceEntry as PriceEntry, VornPriceCandle } from '~/util/vorn';

export type VornPricePoint = { price: number; timestamp: number; source: object };
export type VornChartCoordinate = { x: number; y: number; price: number };

/** In SVG units. A single price is drawn in the middle. */
export const CHART = { width: 320, height: 168, left: 8, right: 8, top: 24, bottom: 24 };
const MIDDLE = 160;
/** The chart's height covers at least this fraction of the price: smaller moves look flat. */
const LEAST_RANGE = 0.004;

/** The valid prices, oldest first. Prices without a date come last. */
export function normalizeVornPricePoints(entries: readonly Partial<PriceEntry>[]): VornPricePoint[] {
  return entries
    .map((source) => {
      const timestamp = Date.parse(source.observedAt ?? '');
      return {
        price: Number(source.priceUsd),
        timestamp: Number.isNaN(timestamp) ? Number.POSITIVE_INFINITY : timestamp,
        source,
      };
    })
    .filter(({ price }) => Number.isFinite(price) && price > 0)
    .sort(byTime);
}

/** Uses the closing price of each candle. */
export function normalizeVornPriceCandles(candles: readonly Partial<VornPriceCandle>[]): VornPricePoint[] {
  return normalizeVornPricePoints(candles.map(({ openedAt, close }) => ({ observedAt: openedAt, priceUsd: close })));
}

// Equal times are checked first: subtracting two infinite times gives NaN, and the order would be undefined.
const byTime = ({ timestamp: left }: VornPricePoint, { timestamp: right }: VornPricePoint) =>
  left === right ? 0 : left - right;

export function getYDomain(prices: readonly number[]): { min: number; max: number } {
  const [least, most] = [Math.min(...prices), Math.max(...prices)];
  const missing = Math.max(0, most * LEAST_RANGE - (most - least)) / 2;
  return { min: least - missing, max: most + missing };
}

export function getVornChartCoordinates(
  points: readonly VornPricePoint[],
  domainPrices: readonly number[] = points.map(({ price }) => price),
): VornChartCoordinate[] {
  if (points.length === 0) return [];
  const { min, max } = getYDomain(domainPrices);
  const plotWidth = CHART.width - CHART.left - CHART.right;
  const plotHeight = CHART.height - CHART.top - CHART.bottom;
  const span = Math.max(max - min, Number.EPSILON);
  return points.map(({ price }, index) => ({
    x: points.length === 1 ? MIDDLE : CHART.left + (index / (points.length - 1)) * plotWidth,
    y: CHART.top + ((max - price) / span) * plotHeight,
    price,
  }));
}

/** The last price of each day, newest first. Prices without a date are left out. */
export function listDailyPrices(points: readonly VornPricePoint[], toDay: (time: number) => string): VornPricePoint[] {
  const days = new Map<string, VornPricePoint>();
  for (const point of points) if (Number.isFinite(point.timestamp)) days.set(toDay(point.timestamp), point);
  return [...days.values()].reverse();
}
