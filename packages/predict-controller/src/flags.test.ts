/*
 * Feeds missing, partly broken and wrong input to the flag resolver and the sports feed schema,
 * and checks how much of it survives.
 */
import { expect, it } from 'vitest';
import { PredictSportsFeedSchema } from './feedSchemas';
import { resolvePredictFeatureFlags } from './flags';
import { parse } from './schemas';

it('treats a missing or malformed flag as off, and drops only the malformed entry of a list', () => {
  const off = resolvePredictFeatureFlags({});
  expect(off).toMatchObject({ liveSportsLeagues: [], feeCollection: undefined, fakOrdersEnabled: false });
  // One flag is wrapped in `value` and another is bare; both forms are read. `predictFakOrders` is
  // true itself instead of an object with `enabled`, so it stays off.
  const odd = resolvePredictFeatureFlags({
    predictLiveSports: { value: { enabled: true, leagues: ['nfl', 5] } },
    // A fee of half the amount must be a mistake.
    predictFeeCollection: { enabled: true, nembraFee: 0.5, providerFee: 0, collector: `0x${'1'.repeat(40)}` },
    predictFakOrders: true,
  });
  expect(odd).toEqual({ ...off, liveSportsLeagues: ['nfl'] });
});

it('reads the tabs of the sports feed, and drops only the filter without a name', () => {
  // The unknown order costs the chip just that field, while null is a valid start time and is
  // kept.
  const chip = { id: 'nfl', label: 'NFL', order: 'sideways', startTimeMinMinutesAgo: null };
  const tab = { id: 'football', titleKey: 'predict.category.sports', label: 'Football', chips: [{ id: 'x' }, chip] };
  const { tabs } = parse(PredictSportsFeedSchema, { tabs: [tab, 7] });
  expect(tabs).toMatchObject([{ id: 'football', chips: [{ id: 'nfl', kind: 'tag', startTimeMinMinutesAgo: null }] }]);
  expect(tabs[0]?.chips[0]?.order).toBeUndefined();
  expect(() => parse(PredictSportsFeedSchema, 7)).toThrow('Invalid value: ');
});
