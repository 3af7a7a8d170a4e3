/*
 * Checks that trimming and searching count nonces instead of records, and that results come back
 * oldest first. The ids are positions in the input, so the expected lists show which records
 * survived.
 */
import type { Hex } from '@nembra/primitives';
import { expect, it } from 'vitest';
import { createRecord } from '../testSetUp';
import { searchTransactions, trimTransactionsForState } from './history';

const withNonces = (...nonces: Hex[]) =>
  nonces.map((nonce, time) =>
    createRecord({ id: `${time}`, status: 'confirmed', time: 1_000_000 + time, txParams: { nonce } }),
  );
const idsOf = (transactions: { id: string }[]) => transactions.map(({ id }) => id);

it('keeps the newest nonce groups, and all transactions that have not ended', () => {
  const waiting = createRecord({ id: 'waiting', time: 1 });
  const transactions = [waiting, ...withNonces('0x1', '0x2', '0x3', '0x2')];
  // From the newest, 0x2 and 0x3 fill both groups. Record 1 shares 0x2 and stays, record 0 is
  // dropped, and `waiting` stays although it is the oldest.
  expect(idsOf(trimTransactionsForState(transactions, 2))).toEqual(['waiting', '1', '2', '3']);
  expect(trimTransactionsForState(transactions, undefined)).toBe(transactions);
});

// Newest goes by time, not by the highest nonce: in the second case 0x4 came last and wins.
it.each([
  { nonces: ['0x4', '0x5', '0x5'], found: ['1', '2'] },
  { nonces: ['0x5', '0x5', '0x4'], found: ['2'] },
] as const)('finds all transactions with the newest nonce among $nonces', ({ nonces, found }) => {
  expect(idsOf(searchTransactions(withNonces(...nonces), { limit: 1 }))).toEqual(found);
});

it('filters by parameters and record fields, and drops a transaction only when a predicate returns false', () => {
  const transactions = [
    createRecord({ id: 'a', hash: '0x1', type: 'swap' }),
    createRecord({ id: 'b', txParams: { data: '0x12' } }),
  ];
  const find = (searchCriteria: object) => idsOf(searchTransactions(transactions, { searchCriteria }));
  expect(find({ hash: '0x1' })).toEqual(['a']);
  expect(find({ data: '0x12' })).toEqual(['b']);
  expect(find({ type: 'swap' })).toEqual(['a']);
  expect(find({ hash: () => undefined })).toEqual(['a', 'b']);
});
