/** `value` is in percent, `timestamp` in milliseconds. */
export type ChartPoint = { timestamp: number; value: number };
export type ChartSeries = { id: string; label: string; points: ChartPoint[]; color?: string };

export const CHART_HEIGHT = 180;
const STEPS = [1, 2, 5, 10, 20, 25, 50];
const MOST_GRID_LINES = 5;
const PADDING = 12;

/** Scales the lines to the chart area, between round percentages. */
export function layOutChart(series: readonly ChartSeries[], width: number) {
  const points = series.flatMap((one) => one.points);
  const values = points.map(({ value }) => value);
  const times = points.map(({ timestamp }) => timestamp);
  const [fromMs, toMs] = [Math.min(...times), Math.max(...times)];
  const [least, most] = [Math.min(...values), Math.max(...values)];
  const step = STEPS.find((one) => (most - least) / one <= MOST_GRID_LINES - 2) ?? 50;
  const bottom = Math.max(0, Math.floor(least / step) * step);
  const top = Math.min(100, Math.max(bottom + step, Math.ceil(most / step) * step));
  const toY = (value: number) => PADDING + ((top - value) / (top - bottom)) * (CHART_HEIGHT - 2 * PADDING);
  const toX = (time: number) => ((time - fromMs) / (toMs - fromMs || 1)) * width;
  const lines = series.map(({ id, points: own }) => {
    const places = own.map(({ timestamp, value }) => ({ x: toX(timestamp), y: toY(value) }));
    const [start, end] = [places[0]!, places.at(-1)!];
    const path = `M${places.map(({ x, y }) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L')}`;
    return { id, end, path, area: `${path}V${CHART_HEIGHT}H${start.x.toFixed(1)}Z` };
  });
  const count = Math.round((top - bottom) / step);
  const grid = Array.from({ length: count + 1 }, (_, index) => {
    const percent = bottom + index * step;
    return { percent, y: toY(percent) };
  });
  return { lines, grid, fromMs, toMs, toX, toY };
}

/** The value of a line at a time: its last point up to then. */
export const findPointAt = (points: readonly ChartPoint[], timestamp: number): ChartPoint | undefined =>
  points.findLast((point) => point.timestamp <= timestamp);

type Label = { id: string; text: string; y: number; color: string };
const LABEL_HEIGHT = 18;

/**
 * Places labels at the height of their lines, and moves them apart where they would overlap. Empty labels are left out.
 */
export function placeLabels(labels: readonly Label[], height = CHART_HEIGHT): (Label & { adjustedY: number })[] {
  const placed = labels.filter(({ text }) => text !== '').sort((one, other) => one.y - other.y);
  const room = height - placed.length * LABEL_HEIGHT;
  let least = 0;
  return placed
    .map((label, index) => {
      const highest = room + index * LABEL_HEIGHT;
      const adjustedY = Math.min(Math.max(label.y - LABEL_HEIGHT / 2, least), highest);
      least = adjustedY + LABEL_HEIGHT;
      return { ...label, adjustedY };
    })
    .sort((one, other) => one.adjustedY - other.adjustedY);
}
