import { expect, it } from 'vitest';
import type { RootState } from '~/store/types';
import { getDetectedGeolocation, isAsiaGeolocationLocation, selectGeolocationLocation } from './geolocationController';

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

it.each([
  ['US-CA', 'US-CA'],
  ['UNKNOWN', undefined],
])('reads the location %s as %s', (location, detected) => {
  const state = { engine: { backgroundState: { GeolocationController: { location } } } } as RootState;
  expect(getDetectedGeolocation(state)).toBe(detected);
});

it("has no location before the Engine's first state", () => {
  expect(selectGeolocationLocation({} as RootState)).toBeUndefined();
});
