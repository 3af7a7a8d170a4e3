/*
 * Checks the line along a rounded border and the lookup of points on it, both against one shared
 * border: 300 by 80, radius 12, stroke 1.5. The middle of that stroke lies 0.75 inside the edge,
 * and its corners have radius 11.25.
 */
import { expect, it } from 'vitest';
import { buildRoundedRectBorderPolyline, pointAtLengthOnBorderPolyline } from './borderPolyline';

const border = buildRoundedRectBorderPolyline(300, 80, 12, 1.5);
const at = (length: number, { xs, ys, cum, n, perimeter } = border) =>
  pointAtLengthOnBorderPolyline(length, xs, ys, cum, n, perimeter);

it('follows the middle of the stroke once and ends where it began', () => {
  const { xs, ys, perimeter } = border;
  expect([xs.at(-1), ys.at(-1)]).toEqual([xs[0], ys[0]]);
  expect([Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)].map((edge) => +edge.toFixed(6))).toEqual([
    0.75, 299.25, 0.75, 79.25,
  ]);
  // The straight sides lose 11.25 at both ends and the four corners make one full circle, about
  // 734.69 in all. Chords are shorter than their arcs, hence the tolerance.
  const exact = 2 * (298.5 + 78.5) - 8 * 11.25 + 2 * Math.PI * 11.25;
  expect(Math.abs(perimeter - exact)).toBeLessThan(0.3);
  // The line starts at the lower left corner and goes up.
  expect(at(10)).toEqual({ x: 0.75, y: expect.closeTo(80 - 0.75 - 11.25 - 10, 6) });
  const tiny = buildRoundedRectBorderPolyline(10, 6, 12, 1.5);
  expect(tiny.perimeter).toBeGreaterThan(0);
  expect(tiny.xs.at(-1)).toBe(tiny.xs[0]);
});

it('wraps any length around the border, also an infinite one', () => {
  const { perimeter } = border;
  const [first] = [at(0)];
  expect(at(perimeter)).toEqual(first);
  expect(at(3 * perimeter)).toEqual(first);
  const [back, forth] = [at(-perimeter / 4), at((perimeter * 3) / 4)];
  expect(back.x).toBeCloseTo(forth.x, 6);
  expect(back.y).toBeCloseTo(forth.y, 6);
  // The remainder of an infinite length is NaN, so the code falls back to an end of the line.
  for (const odd of [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY, Number.NaN]) {
    expect(Number.isFinite(at(odd).x)).toBe(true);
  }
});
