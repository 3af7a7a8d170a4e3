/*
 * Checks which records survive deduplication and which payment token counts as the latest. Every
 * record starts with the same sender, chain and nonce, so each case states just the differences
 * that matter.
 */
import type { TransactionMeta } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { dedupeTransactions, findLatestNembraPayToken } from './lists';

function record(id: string, changes: Partial<TransactionMeta> = {}): TransactionMeta {
  const txParams = { from: '0xab', nonce: '0x7' } as const;
  return { id, chainId: '0x1', networkClientId: 'mainnet', status: 'confirmed', time: 0, txParams, ...changes };
}

const failed = { status: 'failed' } as const;
const bridge = (id: string, hash: `0x${string}`) => record(id, { type: 'bridge', hash });

// The second item lists the ids expected to remain, one letter each; an empty string means none.
// Bridges sharing a nonce are told apart by hash, ignoring letter case, and a record with
// `isTransfer` is dropped even when the flag is false.
it.each([
  [[record('a', failed), record('b')], 'b'],
  [[record('a', failed), record('b', failed)], 'ab'],
  [[record('a'), record('b', { txParams: { from: '0xAB', nonce: '0x7' } }), record('c', { chainId: '0xa' })], 'ac'],
  [[bridge('a', '0xaa'), bridge('b', '0xAA'), bridge('c', '0xcc')], 'ac'],
  [[record('a', { isTransfer: false })], ''],
])('keeps one record of each nonce: %#', (records, kept) => {
  expect(dedupeTransactions(records).map(({ id }) => id)).toEqual([...kept]);
});

it('finds the last pay token, ignoring the current transaction and incomplete records', () => {
  const paid = (id: string, nembraPay: TransactionMeta['nembraPay']) => record(id, { type: 'perpsDeposit', nembraPay });
  const records = [
    paid('a', { tokenAddress: '0xa', chainId: '0x1' }),
    paid('b', { tokenAddress: '0xb' }),
    paid('c', { tokenAddress: '0xc', chainId: '0x1' }),
  ];
  // Record c is excluded by id and b has no chain, which leaves a.
  expect(findLatestNembraPayToken(records, 'perpsDeposit', 'c')).toEqual({ address: '0xa', chainId: '0x1' });
  expect(findLatestNembraPayToken(records, 'simpleSend')).toBeUndefined();
});
