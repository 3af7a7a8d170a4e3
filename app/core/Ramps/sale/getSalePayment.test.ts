/*
 * Checks what `getSalePayment` concludes from the wallet's transaction records, mainly with a
 * table of one situation per row. The helpers build a first record that belongs to the sale and a
 * second one that may have replaced it.
 */
import type { TransactionMeta } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { getSalePayment } from './getSalePayment';

const HASH = '0xaa';
const txParams = { from: '0x01', to: '0x02', value: '0x5' } as const;
const toOneself = { from: '0x01', to: '0x01', value: '0x0' } as const;
const record = (fields: Partial<TransactionMeta>) =>
  ({ id: 'one', time: Date.now(), txParams, ...fields }) as TransactionMeta;
/**
 * Carries the `actionId` by which the sale finds its transaction. `other` has none, so it can be
 * reached only through `replacedById`.
 */
const first = (fields: Partial<TransactionMeta>) => record({ actionId: 'sale', hash: HASH, ...fields });
const replaced = first({ status: 'dropped', replacedById: 'two' });
const other = (fields: Partial<TransactionMeta>) => record({ id: 'two', hash: '0xbb', status: 'confirmed', ...fields });

// The two failures differ in proof: a receipt shows that the payment did not happen, but without
// one a known hash leaves it unclear.
it.each<[name: string, transactions: TransactionMeta[], status: string, hash?: string]>([
  ['was refused', [], 'open'],
  ['waits for an answer', [first({ status: 'unapproved', hash: undefined })], 'asked', undefined],
  ['is under way', [first({ status: 'submitted' })], 'sent', HASH],
  ['was sped up', [replaced, other({ type: 'retry' })], 'sent', '0xbb'],
  ['was cancelled', [replaced, other({ type: 'cancel', txParams: toOneself })], 'open'],
  ['gave its nonce to another', [replaced, other({ txParams: { ...txParams, to: '0x03' } })], 'open'],
  ['failed on the chain', [first({ status: 'failed', txReceipt: { status: '0x0' } })], 'open'],
  ['failed without proof', [first({ status: 'failed' })], 'unclear', HASH],
  ['is that of another sale', [record({ actionId: 'other', status: 'submitted' })], 'open'],
])('a payment that %s ends as it should', (_name, transactions, status, hash) => {
  // The hash is compared only in rows that name one.
  expect(getSalePayment({ sellActionId: 'sale' }, transactions)).toMatchObject({ status, ...(hash && { hash }) });
});

it('a payment whose record is gone was sent if its hash is known', () => {
  // With no record left, the stored hash alone must prevent a second payment.
  expect(getSalePayment({ sellActionId: 'sale', sellTxHash: HASH }, [])).toEqual({ status: 'sent', hash: HASH });
});
