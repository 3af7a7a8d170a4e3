/*
 * Checks the sparkline geometry with small inputs whose results can be worked out by hand: which
 * points are drawn, which price range they get, and the exact path texts. The expected paths are
 * built from the exported width and height where possible, but the 58 in them depends on the
 * bottom inset.
 */
import { expect, it } from 'vitest';
import {
  buildSmoothAreaPath,
  buildSmoothLinePath,
  getSparklineDisplayPoints,
  getSparklineRange,
  SPARKLINE_HEIGHT,
  SPARKLINE_WIDTH,
} from './sparkline';

/**
 * The value equals the time, for cases in which just the times matter.
 */
const at = (...times: number[]) => times.map((time) => ({ time, value: time }));
/**
 * The times count up from 1, because a time of 0 would be skipped as invalid.
 */
const of = (...values: number[]) => values.map((value, index) => ({ time: index + 1, value }));

// The window is 30 seconds and the latest time is 130, so it starts at 100. In the first case 120
// is the first point inside. The lead is 4, so 50 and 60 are moved to 100 and 116.
it.each([
  ['squeezes what is older into the empty left', [120, 50, 60, 130], [100, 116, 120, 130]],
  ['leads up to the first point by half of a short gap', [50, 55, 104, 130], [100, 102, 104, 130]],
  ['puts a single older point at the edge', [50, 104, 130], [100, 104, 130]],
  ['leaves what is older where the window is filled', [50, 100.5, 110, 130], [100.5, 110, 130]],
  ['draws from the last two where nothing is near', [130], [130]],
])('%s', (_, times, drawn) => {
  expect(getSparklineDisplayPoints(at(...times), 30).map(({ time }) => time)).toEqual(drawn);
});

it('skips invalid points, stretches a line over the window on request, and thins out a long one but keeps its ends', () => {
  const odd = [{ time: 0, value: 1 }, { time: Number.NaN, value: 1 }, { time: 5, value: Number.NaN }, ...at(7)];
  expect(getSparklineDisplayPoints(odd)).toEqual(at(7));
  expect(getSparklineDisplayPoints(at(120, 130), 30, true).map(({ time }) => time)).toEqual([100, 130]);
  // There are 500 points from 1000 to 1499, and the window of 499 seconds holds them all, so just
  // the thinning can shorten the list.
  const many = getSparklineDisplayPoints(at(...Array.from({ length: 500 }, (_, index) => 1000 + index)), 499);
  expect(many.length).toBeLessThan(100);
  expect([many[0]?.time, many.at(-1)?.time]).toEqual([1000, 1499]);
});

// In the first case, the values at 15% and 85% are 2 and 9, and the latest is 10. The span of 8 is
// padded by 0.96 on both sides. In the second case the spike of 150 lies above the upper cut and
// is ignored.
it.each([
  [of(1, 2, 3, 4, 5, 6, 7, 8, 9, 10), undefined, 1.04, 10.96],
  [of(100.2, 100.3, 100.4, 150, 100.5, 100.6, 100.7, 100.8, 100.9, 101.2), undefined, 100.192, 101.308],
  [of(5, 5), undefined, 4, 6],
  [[], undefined, -0.12, 1.12],
  [of(100, 101), 103, 99.64, 103.36],
])('shows the prices %j with the target %s in the range from %d to %d', (points, target, yMin, yMax) => {
  const range = getSparklineRange(points, target);
  expect([range.yMin, range.yMax]).toEqual([expect.closeTo(yMin, 6), expect.closeTo(yMax, 6)]);
});

it('draws a line that ends with the latest price at the right edge, and the area below it', () => {
  const points = [
    { time: 70, value: 0 },
    { time: 99.9, value: 5 },
    { time: 100, value: 10 },
  ];
  // The points at 99.9 and 100 are less than 2 units apart, so the later one replaces the earlier.
  // Its height comes from the smooth value 5, not from its own 10, and runs flat to the right
  // edge.
  const line = buildSmoothLinePath(points, 130, 60, 0, 10, 5);
  const [half, middle] = [SPARKLINE_WIDTH / 2, SPARKLINE_HEIGHT / 2];
  expect(line).toBe(
    `M0,58 C${half / 2},58 ${half / 2},${middle} ${half},${middle} C${half * 1.5},${middle} ${half * 1.5},${middle} ${SPARKLINE_WIDTH},${middle}`,
  );
  const bottom = SPARKLINE_HEIGHT;
  expect(buildSmoothAreaPath(points, 130, 60, line)).toBe(
    `M0,${bottom} L${line.slice(1)} L${SPARKLINE_WIDTH},${bottom} Z`,
  );
  expect(buildSmoothLinePath(points.slice(2), 130, 60, 0, 10, 5)).toBe('');
  expect(buildSmoothAreaPath(points, 130, 60, '')).toBe('');
  // A range without height puts the line in the middle instead of dividing by zero.
  expect(buildSmoothLinePath(points, 130, 60, 3, 3, 5)).toContain(`M0,${middle} `);
});
