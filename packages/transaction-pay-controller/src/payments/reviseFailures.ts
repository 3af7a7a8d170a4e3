import { correctedNow, isYoungerThan } from '@nembra/controller-host';
import type { Hex, Json } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { TransactionPayStrategy } from '../constants';
import { getStrategyByName } from '../strategies/registry';
import type { PaymentJournal, TransactionPayControllerMessenger } from '../types';
import { accountSupports7702 } from '../utils/accounts';
import { projectLogger } from '../utils/log';
import { updateTransaction } from '../utils/transactions';
import { PayError, type PayErrorCode } from './errors';
import { findCurrentPart } from './expectation';

/** How long after a reported failure a provider may still pay or refund. */
const REVISED_FOR_MS = 7 * 24 * 3_600_000;
const REVISED_CODES: readonly unknown[] = ['failed', 'unseen'] satisfies PayErrorCode[];

type Run = { messenger: TransactionPayControllerMessenger; signal: AbortSignal };

/**
 * Asks once more about payments that their provider has reported as failed in the last days, and corrects the records
 * of those that it has paid or refunded since. It signs and sends nothing.
 */
export async function reviseFailures(run: Run): Promise<void> {
  const { transactions } = run.messenger.call('TransactionController:getState');
  await Promise.all(transactions.filter(isRevisable).map((transaction) => reviseFailure(transaction, run)));
}

function isRevisable({ error, nembraPay, status }: TransactionMeta): boolean {
  const times = Object.values(nembraPay?.claimedAt ?? {});
  const isRecent = times.some((time) => isYoungerThan(REVISED_FOR_MS, time, correctedNow()));
  return status === TransactionStatus.failed && isRecent && REVISED_CODES.includes(error?.code);
}

async function reviseFailure(transaction: TransactionMeta, { messenger, signal }: Run): Promise<void> {
  const { id: transactionId, nembraPay: { progress, strategy = '' } = {}, txParams } = transaction;
  const part = findCurrentPart(progress);
  const isWhole = part === progress;
  const correct = (note: string, change: (record: TransactionMeta) => void) =>
    updateTransaction({ transactionId, messenger, note }, (record) => {
      if (record.status === TransactionStatus.failed) change(record);
    });
  try {
    // Only the relay's payments are parts of others.
    const { transactionHash } = await getStrategyByName(isWhole ? strategy : TransactionPayStrategy.Relay).resume({
      accountSupports7702: accountSupports7702(messenger, txParams.from),
      journal: CLOSED_JOURNAL,
      messenger,
      progress: part as Json,
      signal,
      transaction,
    });
    // What had to follow the arrival of a part was never sent.
    if (!isWhole) return;
    correct('A payment that was shown as failed has arrived', (record) => {
      delete record.error;
      record.hash = transactionHash as Hex;
      record.isIntentComplete = true;
      record.status = TransactionStatus.confirmed;
    });
  } catch (error) {
    projectLogger('Looked again at a failed payment', transactionId, error);
    if (!(error instanceof PayError)) return;
    const { code, message, name } = error;
    if (!['refunded', 'unseen'].includes(code) || code === transaction.error?.code) return;
    correct('A payment that was shown as failed has come back', (record) => {
      record.error = { code, message, name };
    });
  }
}

const CLOSED_JOURNAL: PaymentJournal = {
  note: async () => {
    throw new Error('The payment has ended');
  },
};
