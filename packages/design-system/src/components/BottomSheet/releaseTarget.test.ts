import { expect, it } from 'vitest';
import { releaseTarget } from './releaseTarget';

it.each([
  { name: 'slow, above the line', position: 239, velocity: 0, target: 0 },
  { name: 'slow, below the line', position: 241, velocity: 0, target: 400 },
  { name: 'just as fast as the threshold is slow', position: 10, velocity: 250, target: 0 },
  { name: 'a flick down near the top', position: 10, velocity: 251, target: 400 },
  { name: 'a flick up from far down', position: 390, velocity: -251, target: 0 },
])('$name', ({ position, velocity, target }) => {
  expect(releaseTarget({ position, velocity, top: 0, bottom: 400 })).toBe(target);
});

it('measures the threshold from the top of the range, not from the open position', () => {
  expect(releaseTarget({ position: 250, velocity: 0, top: 100, bottom: 400 })).toBe(400);
});
