import { expect, it } from 'vitest';
import { scale, scaleVertical } from './scale';

// The test window is 412 by 915 points, with one pixel per point.
it.each([
  { options: { baseSize: 320 }, size: 171 },
  { options: { baseSize: 320, factor: 0.5 }, size: 185 },
  { options: {}, size: 200 },
  { options: { scaleUp: true }, size: 220 },
  { options: { baseModel: 2 }, size: 199 },
])('200 with $options is $size', ({ options, size }) => {
  expect(scale(200, options)).toBe(size);
});

it('measures heights by the longer side', () => {
  expect(scaleVertical(200, { scaleUp: true, baseModel: 1 })).toBe(225);
});
