import { expect, it } from 'vitest';
import { ATTRIBUTION_DEFAULT_TTL_MS as TTL } from '~/reducers/attribution';
import { getWalletSetupCompletedAttributionAnalyticsProps } from './attribution';

it.each([
  { consent: true, age: TTL, told: { utm_source: 'news' } },
  { consent: true, age: TTL + 1, told: {} },
  { consent: false, age: 0, told: {} },
  { consent: null, age: 0, told: {} },
])('tells $told of a campaign $age ms old with the consent $consent', ({ consent, age, told }) => {
  const record = { utm_source: ' news ', utm_medium: '  ', capturedAt: 1000 };
  expect(getWalletSetupCompletedAttributionAnalyticsProps(record, consent, 1000 + age)).toStrictEqual(told);
});
