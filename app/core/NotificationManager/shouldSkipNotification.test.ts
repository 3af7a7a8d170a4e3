import type { TransactionMeta } from '@nembra/transaction-controller';
import { afterEach, expect, it } from 'vitest';
import { QXM_CARD } from '~/constants/origins';
import { shouldSkipNotification } from './shouldSkipNotification';
import { clearNotificationSkipPredicates, registerNotificationSkipPredicate } from './skipPredicates';

function record(changes: Partial<TransactionMeta> = {}): TransactionMeta {
  const txParams = { from: '0xab' } as const;
  return { id: 'mine', chainId: '0x1', networkClientId: 'mainnet', status: 'submitted', time: 0, txParams, ...changes };
}

const deposit = (changes?: Partial<TransactionMeta>) => record({ id: 'other', type: 'perpsDeposit', ...changes });

afterEach(clearNotificationSkipPredicates);

it.each([
  ['of the card', record({ origin: QXM_CARD }), [], true],
  ['that reports itself', deposit(), [], true],
  ['while such a one is being prepared', record(), [deposit({ status: 'signed' })], true],
  ['that another needs', record(), [record({ id: 'other', requiredTransactionIds: ['mine'] })], true],
  ['in the batch of such a one', record({ batchId: '0x1' }), [deposit({ batchId: '0x1' })], true],
  ['beside such a one that waits, both without a batch', record(), [deposit()], false],
])('a transaction %s', (_name, transaction, others, isSkipped) => {
  expect(shouldSkipNotification(transaction, [transaction, ...others])).toBe(isSkipped);
});

it('calls the next predicate when one throws, and none that was removed', () => {
  registerNotificationSkipPredicate(() => {
    throw new Error('Broken');
  });
  const remove = registerNotificationSkipPredicate(() => true);
  expect(shouldSkipNotification(record(), [])).toBe(true);
  remove();
  expect(shouldSkipNotification(record(), [])).toBe(false);
});
