/*
 * Pins the rounding of slider positions and the choice of a mark crossed by a drag.
 */
import { expect, it } from 'vitest';
import { markAt, stepTo } from './stepTo';

it.each([
  { part: 0.333, minimum: 0, maximum: 100, step: 5, value: 35 },
  { part: 0.3, minimum: 0, maximum: 1, step: 0.1, value: 0.3 },
  { part: 1, minimum: 1, maximum: 40, step: 4, value: 40 },
  { part: -2, minimum: 1, maximum: 40, step: 1, value: 1 },
  { part: 0.5, minimum: 3, maximum: 3, step: 1, value: 3 },
])('$part of $minimum to $maximum in steps of $step is $value', ({ value, ...place }) => {
  // `toBe` is exact, so 0.30000000000000004 would fail. From 1 to 40 in steps of 4, the end rounds
  // to 41 and is clamped to 40.
  expect(stepTo(place)).toBe(value);
});

it('reports a mark that a fast drag jumps over, and not the one that it leaves', () => {
  const marks = [{ value: 0 }, { value: 25 }, { value: 50 }];
  expect(markAt({ marks, from: 20, to: 30 })).toBe(25);
  expect(markAt({ marks, from: 0, to: 60 })).toBe(50);
  expect(markAt({ marks, from: 60, to: 10 })).toBe(25);
  expect(markAt({ marks, from: 25, to: 30 })).toBeUndefined();
});
