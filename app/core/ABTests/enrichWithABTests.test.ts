/*
 * Checks which assignment an event ends up with when the flag, the threshold group and the event's
 * own list disagree.
 */
import { expect, it } from 'vitest';
import { enrichWithABTests } from './enrichWithABTests';

const mapping = {
  flagKey: 'test',
  validVariants: ['control', 'treatment'],
  eventNames: ['Viewed'],
  eventPropertyRequirements: { Viewed: { kind: 'swap' } },
};

// The flag 7 holds no name, so the group decides. 'Treatment' is a name but not a valid one, as
// case counts, so nothing is added. In the last case the event's own entry wins and 'broken' is
// dropped.
it.each([
  { flag: 'treatment', carried: 'test=treatment' },
  { flag: { name: 'control' }, group: 'treatment', carried: 'test=control' },
  { flag: 7, group: 'treatment', carried: 'test=treatment' },
  { flag: 'Treatment' },
  { flag: 'treatment', kind: 'send' },
  { flag: 'treatment', own: [{ key: 'test', value: 'control' }, 'broken'], carried: 'test=control' },
])('an event carries $carried for the flag $flag', ({ flag, group, kind = 'swap', own, carried }) => {
  const event = { name: 'Viewed', properties: { kind, active_ab_tests: own } };
  const { properties } = enrichWithABTests(event, { test: flag }, group ? { test: group } : {}, [mapping]);
  expect(properties.active_ab_tests).toEqual(carried && [expect.objectContaining({ key_value_pair: carried })]);
});
