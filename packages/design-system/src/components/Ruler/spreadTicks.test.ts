import { expect, it } from 'vitest';
import { spreadTicks } from './spreadTicks';

it.each([
  { parts: [24, 64, 12], ticks: [12, 32, 6] },
  { parts: [1, 1, 1], ticks: [17, 17, 16] },
  { parts: [0.001, 999], ticks: [1, 49] },
  { parts: [1e-9, 1e-9, 1], ticks: [1, 1, 48] },
  { parts: [0, 5, -3, Number.NaN], ticks: [0, 50, 0, 0] },
  { parts: [0, 0], ticks: [0, 0] },
])('divides $parts into $ticks', ({ parts, ticks }) => {
  expect(spreadTicks(parts, 50)).toEqual(ticks);
});
