import { type Hex, ORIGIN_NEMBRA } from '@nembra/primitives';
import type { TransactionBatchRequest, TransactionMeta } from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger } from '../types';
import { updateTransaction, waitForTransactionConfirmed } from '../utils/transactions';
import { PayError } from './errors';

/** Calls that belong together, of a payment for the transaction. Fits into the journal. */
export type PaymentBatch = {
  transactionId: string;
  /** New for every batch: see `createBatchId`. */
  batchId: Hex;
  callCount: number;
};

export type StepsRequest = Omit<
  TransactionBatchRequest,
  'batchId' | 'isInternal' | 'origin' | 'paysFor' | 'requireApproval'
> & { transactions: { length: number } };

/**
 * Sends the calls of a payment without asking the user again. Gives the hash of the last one once all are confirmed.
 * They are records of their own, which the transaction controller follows over a restart. Write the batch into the
 * journal first: `findPaymentSteps` takes it up then.
 */
export async function sendPaymentSteps(
  batch: PaymentBatch,
  request: StepsRequest,
  messenger: TransactionPayControllerMessenger,
): Promise<Hex> {
  const { batchId, transactionId: paysFor } = batch;
  try {
    await messenger.call('TransactionController:addTransactionBatch', {
      ...request,
      batchId,
      isInternal: true,
      origin: ORIGIN_NEMBRA,
      paysFor,
      requireApproval: false,
    });
  } finally {
    noteSteps(batch, messenger);
  }
  return findPaymentSteps(batch, messenger);
}

/** The same after a restart. Fails with a `PayError` when the app was closed before the last call had gone out. */
export async function findPaymentSteps(
  batch: PaymentBatch,
  messenger: TransactionPayControllerMessenger,
): Promise<Hex> {
  noteSteps(batch, messenger);
  const steps = getSteps(batch, messenger);
  // A batch can also be one transaction.
  const sentCalls = steps.reduce((count, { nestedTransactions }) => count + (nestedTransactions?.length || 1), 0);
  if (sentCalls < batch.callCount) throw new PayError('The payment was interrupted before it was sent', 'interrupted');
  let hash: Hex | undefined;
  for (const { id } of steps) hash = (await waitForTransactionConfirmed(id, messenger)).hash;
  if (!hash) throw new Error('Missing transaction hash');
  return hash;
}

/** The oldest first. */
function getSteps({ batchId }: PaymentBatch, messenger: TransactionPayControllerMessenger): TransactionMeta[] {
  const { transactions } = messenger.call('TransactionController:getState');
  return transactions.filter((transaction) => transaction.batchId === batchId).sort((a, b) => a.time - b.time);
}

/** Tells whoever shows the paid transaction which others belong to it. */
function noteSteps(batch: PaymentBatch, messenger: TransactionPayControllerMessenger): void {
  const ids = getSteps(batch, messenger).map(({ id }) => id);
  const note = 'Add required transaction ids of the payment';
  updateTransaction({ transactionId: batch.transactionId, messenger, note }, (transaction) => {
    transaction.requiredTransactionIds = [...new Set([...(transaction.requiredTransactionIds ?? []), ...ids])];
  });
}
