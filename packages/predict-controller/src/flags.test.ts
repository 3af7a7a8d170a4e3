import { expect, it } from 'vitest';
import { resolvePredictFeatureFlags } from './flags';

it('takes what is missing or odd as off, and one odd entry for itself', () => {
  const off = resolvePredictFeatureFlags({});
  expect(off).toMatchObject({ liveSportsLeagues: [], feeCollection: undefined, fakOrdersEnabled: false });
  const odd = resolvePredictFeatureFlags({
    predictLiveSports: { value: { enabled: true, leagues: ['nfl', 5] } },
    // A fee of half the amount is a mistake.
    predictFeeCollection: { enabled: true, nembraFee: 0.5, providerFee: 0, collector: `0x${'1'.repeat(40)}` },
    predictFakOrders: true,
  });
  expect(odd).toEqual({ ...off, liveSportsLeagues: ['nfl'] });
});
