import type { ActivityItem } from '@nembra/activity-formatting';
import { expect, it } from 'vitest';
import { matchesTypeFilter } from './typeFilter';

const item = (type: ActivityItem['type'], record?: 'trade' | 'order' | 'funding') =>
  ({ type, ...(record && { raw: { type: 'perpsTransaction', data: { type: record } } }) }) as ActivityItem;

it.each([
  { shown: item('send'), in: ['all', 'sent'] },
  { shown: item('claimKusdBonus'), in: ['all', 'other'] },
  { shown: item('marketLong', 'trade'), in: ['all', 'perps', 'perps trades'] },
  { shown: item('limitLong', 'order'), in: ['perps', 'perps orders'] },
  { shown: item('perpsFunding', 'funding'), in: ['perps', 'perps funding'] },
  { shown: item('perpsAddFunds'), in: ['all', 'perps', 'perps deposits'] },
])('lists $shown.type under $in', ({ shown, in: places }) => {
  const choices = [
    'all',
    'sent',
    'other',
    'perps',
    ...['trades', 'orders', 'funding', 'deposits'].map((one) => `perps ${one}`),
  ];
  const found = choices.filter((choice) => {
    const [type, perps = 'all'] = choice.split(' ');
    return matchesTypeFilter(shown, { type, perps } as never);
  });
  expect(found).toEqual(places);
});
