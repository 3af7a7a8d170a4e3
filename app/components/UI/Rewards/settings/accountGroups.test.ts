/*
 * Checks how accounts are sorted into a settings group, when a group is left out, and which key a
 * settings item gets. The first two tests share one group of four ids, and their statuses decide
 * the outcome.
 */
import type { InternalAccount } from '@nembra/primitives';
import { expect, it } from 'vitest';
import { buildAccountGroupWithOptInStatus, getSettingsItemKey } from './accountGroups';

const accounts = Object.fromEntries(['a', 'b', 'c'].map((id) => [id, { id } as InternalAccount]));
/**
 * The id "gone" has no entry in `accounts`, and "c" has an account but no status. So "c" is
 * expected as unsupported, while "gone" must turn up in none of the three lists.
 */
const group = { id: 'group', metadata: { name: 'Savings' }, accounts: ['a', 'b', 'c', 'gone'] };
const joined = { hasOptedIn: true, subscriptionId: 'mine' };
const open = { hasOptedIn: false, subscriptionId: null };

it('lists which accounts take part, which could, and which cannot', () => {
  const entry = buildAccountGroupWithOptInStatus(group, { a: joined, b: open }, accounts, 'mine');
  expect(entry).toMatchObject({
    name: 'Savings',
    optedInAccounts: [{ id: 'a' }],
    optedOutAccounts: [{ id: 'b' }],
    unsupportedAccounts: [{ id: 'c' }],
  });
});

it.each([
  { name: 'nobody can take part', statuses: {}, subscriptionId: 'mine', isListed: false },
  { name: 'it belongs to others', statuses: { a: joined, b: open }, subscriptionId: 'other', isListed: false },
  { name: 'there is no subscription yet', statuses: { a: joined }, subscriptionId: null, isListed: true },
])('lists a group where $name: $isListed', ({ statuses, subscriptionId, isListed }) => {
  expect(buildAccountGroupWithOptInStatus(group, statuses, accounts, subscriptionId) !== null).toBe(isListed);
});

it.each([
  [{ type: 'wallet', walletItem: { wallet: { id: 'keyring:abc', name: '' } } }, 'wallet-abc'],
  [{ type: 'wallet', walletItem: { wallet: { id: 'keyring:', name: '' } } }, 'wallet-4'],
  [{ type: 'showMore' }, 'item-4'],
  [{ type: 'optOut' }, 'optOut'],
] as const)('gives %o the key %s', (item, key) => {
  // The position 4 shows up in a key only when the item has no usable id of its own.
  expect(getSettingsItemKey(item, 4)).toBe(key);
});
