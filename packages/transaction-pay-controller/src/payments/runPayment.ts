import { type Json, toErrorMessage } from '@nembra/primitives';
import { isFinalStatus, type TransactionMeta } from '@nembra/transaction-controller';
import { settleNetworkFee } from '../quotes/settleNetworkFee';
import { isNoOpQuote } from '../quotes/values';
import { getStrategyByName } from '../strategies/registry';
import type {
  PaymentJournal,
  PayStrategyResult,
  TransactionPayControllerMessenger,
  TransactionPayQuote,
} from '../types';
import { accountSupports7702 } from '../utils/accounts';
import { projectLogger } from '../utils/log';
import { getTransaction, updateTransaction } from '../utils/transactions';
import { PayError } from './errors';
import { waitForUnlock } from './waitForUnlock';

type Run = { messenger: TransactionPayControllerMessenger; signal: AbortSignal; transaction: TransactionMeta };

/** Executes the quotes that the user has approved. Resolves when the money has arrived. */
export async function executePayment({
  isSmartTransaction,
  quotes,
  ...run
}: Run & { quotes: readonly TransactionPayQuote[]; isSmartTransaction: boolean }): Promise<PayStrategyResult> {
  const { messenger, transaction } = run;
  const usable = quotes.filter((quote) => !isNoOpQuote(quote));
  const [first] = usable;
  if (!first) throw new Error('No quotes to submit');
  updateTransaction(
    { transactionId: transaction.id, messenger, note: 'Remove nonce from skipped transaction' },
    (draft) => {
      delete draft.txParams.nonce;
      draft.nembraPay = { ...draft.nembraPay, payer: first.request.from, strategy: first.strategy };
    },
  );
  return complete(
    run,
    getStrategyByName(first.strategy).execute({
      accountSupports7702: accountSupports7702(messenger, first.request.from),
      isSmartTransaction,
      journal: createJournal(run),
      quotes: usable,
      ...run,
    }),
  );
}

/** Continues a payment from the journal of an earlier run of the app. */
export async function resumePayment(run: Run): Promise<PayStrategyResult> {
  const { messenger, transaction } = run;
  const { progress, strategy } = transaction.nembraPay ?? {};
  if (!strategy || progress === undefined) {
    throw new PayError('The payment was interrupted before it was sent', 'interrupted');
  }
  await waitForUnlock(messenger);
  projectLogger('Resuming a payment', { transactionId: transaction.id, strategy });
  return complete(
    run,
    getStrategyByName(strategy).resume({
      accountSupports7702: accountSupports7702(messenger, transaction.txParams.from),
      journal: createJournal(run),
      progress,
      ...run,
    }),
  );
}

async function complete({ messenger, signal, transaction }: Run, running: Promise<PayStrategyResult>) {
  try {
    const result = await running;
    if (!result.transactionHash) throw new Error('Missing transaction hash');
    const note = 'Intent complete after the payment has arrived';
    updateTransaction({ transactionId: transaction.id, messenger, note }, (draft) => {
      draft.isIntentComplete = true;
    });
    settleNetworkFee(transaction.id, messenger);
    return result;
  } catch (error) {
    // A payment interrupted by closing the wallet continues at the next start.
    if (signal.aborted) return new Promise<never>(() => {});
    projectLogger('A payment has failed', { transactionId: transaction.id, error: toErrorMessage(error) });
    settleNetworkFee(transaction.id, messenger);
    throw error;
  }
}

function createJournal({ messenger, transaction: { id: transactionId } }: Run): PaymentJournal {
  const time = Date.now();
  return {
    async note(progress: Json, { isUnderWay = false } = {}) {
      const current = getTransaction(transactionId, messenger);
      if (!current || isFinalStatus(current.status)) throw new Error('The transaction has ended meanwhile');
      updateTransaction({ transactionId, messenger, note: 'Progress of the payment' }, (draft) => {
        // A payment of several parts notes each of them, and the reports about the part before are over.
        draft.nembraPay = { ...draft.nembraPay, progress, claimedAt: undefined };
      });
      // The record is stored when this resolves.
      const submission = { by: 'pay', isHandedOver: isUnderWay, time, uuid: transactionId } as const;
      await messenger.call('TransactionController:noteRelaySubmission', transactionId, submission);
    },
  };
}
