import { UNKNOWN_LOCATION } from '@nembra/geolocation-controller';
import { expect, it } from 'vitest';
import { getDefaultMarketingOptInChecked } from './marketingOptIn';

it.each([
  ['US', true],
  ['us-ny', true],
  ['USA', false],
  ['CA-US', false],
  ['', false],
  [UNKNOWN_LOCATION, false],
])('preselects marketing messages for a user in "%s": %s', (location, isTicked) => {
  expect(getDefaultMarketingOptInChecked(true, location)).toBe(isTicked);
  expect(getDefaultMarketingOptInChecked(false, location)).toBe(false);
});
