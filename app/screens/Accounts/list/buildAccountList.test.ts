import { type AccountWalletObject, AccountWalletType } from '@nembra/account-tree-controller';
import { createSampleAccount } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { buildAccountList, keyExtractor } from './buildAccountList';

const OTHER_ADDRESS = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const accountsById = { a: createSampleAccount({ id: 'a', address: '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266' }) };

function wallet(id: string, name: string, groups: Record<string, { pinned?: boolean; hidden?: boolean }>) {
  return {
    id: `entropy:${id}`,
    type: AccountWalletType.Entropy,
    status: 'ready',
    metadata: { name, entropy: { id } },
    groups: Object.fromEntries(
      Object.entries(groups).map(([groupName, flags], index) => [
        `entropy:${id}/${index}`,
        {
          id: `entropy:${id}/${index}`,
          type: 'multichain-account',
          accounts: index === 0 ? ['a'] : [],
          metadata: { name: groupName, pinned: false, hidden: false, lastSelected: 0, ...flags },
        },
      ]),
    ),
  } as AccountWalletObject;
}

const wallets = [
  wallet('1', 'Mine', { Travel: {}, Savings: { pinned: true }, Old: { hidden: true } }),
  wallet('2', 'Mine', { 'Travel fund': {} }),
];

const describeRows = (query = '', allowsExternalAddress = false) =>
  buildAccountList({ wallets, accountsById, query, hiddenTitle: 'Hidden', allowsExternalAddress }).map((item) => {
    if (item.type === 'cell') return item.data.metadata.name;
    return item.type === 'header' ? `# ${item.data.title}` : item.type;
  });

it('lists each wallet, pinned accounts first and hidden ones at the end', () => {
  expect(describeRows()).toEqual([
    '# Mine',
    'Savings',
    'Travel',
    'footer',
    '# Mine',
    'Travel fund',
    'footer',
    '# Hidden',
    'Old',
  ]);
  const keys = buildAccountList({ wallets, accountsById, hiddenTitle: 'Mine' }).map(keyExtractor);
  expect(new Set(keys).size).toBe(keys.length);
});

it.each([
  { query: ' travel F', rows: ['# Mine', 'Travel fund'] },
  { query: 'old', rows: ['# Hidden', 'Old'] },
  { query: '0XF39FD6', rows: ['# Mine', 'Travel', '# Mine', 'Travel fund'] },
  { query: 'nobody', rows: [] },
  { query: OTHER_ADDRESS, rows: [] },
  { query: OTHER_ADDRESS, allowsExternalAddress: true, rows: ['external'] },
])('finds $rows for "$query"', ({ query, rows, allowsExternalAddress }) => {
  expect(describeRows(query, allowsExternalAddress)).toEqual(rows);
});

it.each([
  { name: 'İş', query: 'iş' },
  { name: 'Işık', query: 'ışık' },
  { name: 'Артём', query: 'артем' },
])('finds the account "$name" for "$query"', ({ name, query }) => {
  const own = [wallet('1', 'Mine', { [name]: {} })];
  expect(buildAccountList({ wallets: own, accountsById, query, hiddenTitle: 'Hidden' })).toHaveLength(2);
});
