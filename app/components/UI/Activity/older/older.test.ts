import type { ActivityItem } from '@nembra/activity-formatting';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { arrangeByTime } from './arrangeByTime';
import { describeNonceAndDevice } from './describeNonceAndDevice';

const ME = '0xAbCdEf0123456789aBcDeF0123456789AbCdEf01';
const SAVINGS = `0x${'22'.repeat(20)}`;
const STRANGER = `0x${'33'.repeat(20)}`;

it.each([
  { what: 'sent', from: ME, to: STRANGER, origin: { nonce: '#26', device: 'from this phone' } },
  { what: 'moved between own accounts', from: ME, to: SAVINGS, origin: { nonce: '#26', device: 'from this phone' } },
  { what: 'received', from: STRANGER, to: ME, origin: undefined },
])('for a transaction that was $what, says where it was made', ({ from, to, origin }) => {
  const transaction = { txParams: { from, to, nonce: '0x1a' } } as unknown as TransactionMeta;
  expect(describeNonceAndDevice(transaction, [ME.toLowerCase(), SAVINGS])).toEqual(origin);
});

it('separates items from before the account was added', () => {
  const item = (timestamp: number, status = 'success') => ({ timestamp, status }) as ActivityItem;
  const summarize = (importTime: number) =>
    arrangeByTime([item(2, 'pending'), item(9), item(5), item(1)], importTime).map((entry) =>
      entry.type === 'item' ? entry.item.timestamp : 'added',
    );
  expect(summarize(6)).toEqual([2, 9, 'added', 5, 1]);
  expect(summarize(5)).toEqual([2, 9, 5, 'added', 1]);
  expect(summarize(0)).toEqual([2, 9, 5, 1]);
});
