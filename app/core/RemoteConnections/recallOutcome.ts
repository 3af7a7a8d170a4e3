import type { TransactionStatus } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import type { JournalEntry } from './RequestJournal';

/** The outcome of a request: the hash of its payment, or why there is none. */
export type Outcome = { result: string } | { failure: string };

/** For these statuses, the wallet asks a node for the outcome. */
const UNDECIDED: readonly TransactionStatus[] = ['approved', 'signed'];
const SENT: readonly TransactionStatus[] = ['submitted', 'confirmed'];

/**
 * Finds the outcome of a request that the user had not finished when the app ended. It is not shown again, because the
 * user may have approved it. And if the dapp were told of a refusal although the payment was sent, it would ask for it
 * again.
 */
export async function recallOutcome({ key, method }: Pick<JournalEntry, 'key' | 'method'>): Promise<Outcome> {
  const sent = await findSentPayment(key);
  if (!sent) return { failure: 'The wallet was closed before it could answer.' };
  if (method === 'eth_sendTransaction' && sent.hash) return { result: sent.hash };
  return { failure: 'The payment was sent, but the wallet was closed before it could say so.' };
}

function findSentPayment(key: string): Promise<{ hash?: string } | undefined> {
  const { context, controllerMessenger } = EngineHolder;
  const findAll = () =>
    context.TransactionController.state.transactions.filter(({ actionId }) => actionId?.startsWith(key));
  return new Promise((resolve) => {
    const look = () => {
      const payments = findAll();
      if (payments.some(({ status }) => UNDECIDED.includes(status))) return;
      controllerMessenger.unsubscribe('TransactionController:stateChange', look);
      resolve(payments.find(({ status }) => SENT.includes(status)));
    };
    controllerMessenger.subscribe('TransactionController:stateChange', look);
    look();
  });
}
