import { type TransactionMeta, type TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import type { JournalEntry } from './RequestJournal';
import { untilTransactions } from './untilTransactions';

/** The outcome of a request: the hash of its payment or the id of its calls, or why there is none. */
export type Outcome = { result: string | { id: string } } | { failure: string };

/** For these statuses, the wallet asks a node for the outcome. */
const UNDECIDED: readonly TransactionStatus[] = ['approved', 'signed'];
const SENT: readonly TransactionStatus[] = ['submitted', 'confirmed'];

/**
 * Finds the outcome of a request that the user had not finished when the app ended. It is not shown again, because the
 * user may have approved it. And if the dapp were told of a refusal although the payment was sent, it would ask for it
 * again.
 */
export async function recallOutcome({ key, method }: Pick<JournalEntry, 'key' | 'method'>): Promise<Outcome> {
  // Money that was brought in for the calls says nothing about the calls themselves.
  const isOfRequest = ({ actionId, type }: TransactionMeta) =>
    type !== TransactionType.auxiliaryFunds && (actionId?.startsWith(key) ?? false);
  const { transactions } = await untilTransactions(
    (state) => !state.transactions.some((payment) => isOfRequest(payment) && UNDECIDED.includes(payment.status)),
  );
  const sent = transactions.find((payment) => isOfRequest(payment) && SENT.includes(payment.status));
  if (!sent) return { failure: 'The wallet was closed before it could answer.' };
  if (method === 'eth_sendTransaction' && sent.hash) return { result: sent.hash };
  if (method === 'wallet_sendCalls' && sent.batchId) return { result: { id: sent.batchId } };
  return { failure: 'The payment was sent, but the wallet was closed before it could say so.' };
}
