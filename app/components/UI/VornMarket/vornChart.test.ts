import { expect, it } from 'vitest';
import { CHART, getVornChartCoordinates, listDailyPrices, normalizeVornPricePoints } from './vornChart';

const at = (day: number) => `2026-01-0${day}T00:00:00Z`;

it('draws price histories of any length', () => {
  const points = normalizeVornPricePoints([
    { priceUsd: '2', observedAt: 'yesterday' },
    { priceUsd: '3' },
    { priceUsd: '1', observedAt: at(2) },
    { priceUsd: '4', observedAt: at(1) },
    ...['0', '-1', 'abc', 'Infinity'].map((priceUsd) => ({ priceUsd, observedAt: at(3) })),
  ]);
  expect(points.map(({ price }) => price)).toEqual([4, 1, 2, 3]);
  expect(listDailyPrices(points, (time) => new Date(time).toISOString()).map(({ price }) => price)).toEqual([1, 4]);
  const places = getVornChartCoordinates(points);
  expect([places[0]?.x, places[3]?.x]).toEqual([CHART.left, CHART.width - CHART.right]);
  expect(getVornChartCoordinates(points.slice(0, 1))).toMatchObject([{ x: 160 }]);
  expect(getVornChartCoordinates([])).toEqual([]);
  const flat = getVornChartCoordinates([points[0]!, points[0]!]);
  expect(flat.every(({ y }) => y > CHART.top && y < CHART.height - CHART.bottom)).toBe(true);
});
