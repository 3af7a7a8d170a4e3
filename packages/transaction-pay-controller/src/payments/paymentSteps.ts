import { Mutex } from '@nembra/controller-host';
import { type Hex, ORIGIN_NEMBRA } from '@nembra/primitives';
import { type TransactionBatchRequest, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger } from '../types';
import { updateTransaction, waitForTransactionConfirmed } from '../utils/transactions';
import { PayError } from './errors';

/** A batch of calls that pays for the transaction. It can be stored in the journal. */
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
 * By account and network: payments with an approval take turns. Each approval replaces the one before, which its own
 * payment has to use first.
 */
const turns = new WeakMap<TransactionPayControllerMessenger, Map<string, Mutex>>();

function getTurns({ from, networkClientId }: StepsRequest, messenger: TransactionPayControllerMessenger): Mutex {
  const known = turns.get(messenger) ?? new Map<string, Mutex>();
  turns.set(messenger, known);
  const key = `${from.toLowerCase()}|${networkClientId}`;
  const turn = known.get(key) ?? new Mutex();
  known.set(key, turn);
  return turn;
}

/**
 * Sends a payment's calls without asking the user again, and returns the last hash once all are confirmed. The
 * transaction controller keeps them as records and follows them after a restart. Store the batch in the journal first,
 * so that `findPaymentSteps` can find it.
 */
export async function sendPaymentSteps(
  batch: PaymentBatch,
  request: StepsRequest,
  messenger: TransactionPayControllerMessenger,
): Promise<Hex> {
  const send = () => sendInTurn(batch, request, messenger);
  const isOneTransaction = request.transactions.length === 1 || !request.disable7702;
  return isOneTransaction ? send() : getTurns(request, messenger).run(send);
}

async function sendInTurn(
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

/**
 * Finds the calls of a batch after a restart. Throws a `PayError` if the app was closed before the last one was sent.
 */
export async function findPaymentSteps(
  batch: PaymentBatch,
  messenger: TransactionPayControllerMessenger,
): Promise<Hex> {
  noteSteps(batch, messenger);
  // The speed-up of a step is followed with the step itself, and is no further call.
  const steps = getSteps(batch, messenger).filter(({ type }) => type !== TransactionType.retry);
  // A batch can also be a single transaction.
  const sentCalls = steps.reduce((count, { nestedTransactions }) => count + (nestedTransactions?.length || 1), 0);
  if (sentCalls < batch.callCount) throw new PayError('The payment was interrupted before it was sent', 'interrupted');
  let hash: Hex | undefined;
  for (const { id } of steps) hash = (await waitForTransactionConfirmed(id, messenger)).hash;
  if (!hash) throw new Error('Missing transaction hash');
  return hash;
}

/** Oldest first. */
function getSteps({ batchId }: PaymentBatch, messenger: TransactionPayControllerMessenger): TransactionMeta[] {
  const { transactions } = messenger.call('TransactionController:getState');
  return transactions.filter((transaction) => transaction.batchId === batchId).sort((a, b) => a.time - b.time);
}

/** Lists the payment's transactions on the paid transaction, for its details screen. */
function noteSteps(batch: PaymentBatch, messenger: TransactionPayControllerMessenger): void {
  const ids = getSteps(batch, messenger).map(({ id }) => id);
  const note = 'Add required transaction ids of the payment';
  updateTransaction({ transactionId: batch.transactionId, messenger, note }, (transaction) => {
    transaction.requiredTransactionIds = [...new Set([...(transaction.requiredTransactionIds ?? []), ...ids])];
  });
}
