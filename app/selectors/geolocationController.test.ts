import { expect, it } from 'vitest';
import type { RootState } from '~/store/types';
import { isAsiaGeolocationLocation, selectGeolocationLocation } from './geolocationController';

it.each([
  ['jp', true],
  ['JP-13', true],
  ['US-CA', false],
  ['UNKNOWN', false],
  ['', false],
  [undefined, false],
])('%s is in Asia: %s', (location, isInAsia) => {
  expect(isAsiaGeolocationLocation(location)).toBe(isInAsia);
});

it('knows no location before the Engine has spoken', () => {
  expect(selectGeolocationLocation({} as RootState)).toBeUndefined();
});
