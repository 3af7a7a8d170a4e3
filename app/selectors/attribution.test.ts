import { expect, it } from 'vitest';
import { ATTRIBUTION_DEFAULT_TTL_MS as TTL } from '~/reducers/attribution';
import { getWalletSetupCompletedAttributionAnalyticsProps } from './attribution';

it.each([
  { consent: true, age: TTL, told: { utm_source: 'news' } },
  { consent: true, age: TTL + 1, told: {} },
  { consent: false, age: 0, told: {} },
  { consent: null, age: 0, told: {} },
])('with the consent $consent, reports $told of a campaign that is $age ms old', ({ consent, age, told }) => {
  const record = { utm_source: ' news ', utm_medium: '  ', capturedAt: 1000 };
  expect(getWalletSetupCompletedAttributionAnalyticsProps(record, consent, 1000 + age)).toStrictEqual(told);
});
