import type { TransactionControllerMessenger } from '../messenger';
import { type TransactionControllerState, type TransactionMeta, TransactionStatus } from '../types';

const BAD_ENDS: readonly TransactionStatus[] = [
  TransactionStatus.failed,
  TransactionStatus.rejected,
  TransactionStatus.dropped,
  TransactionStatus.cancelled,
];

/** Waits until the transaction has one of the statuses. Throws when it reaches another final status or is removed. */
export async function waitForTransactionStatus(
  transactionId: string,
  statuses: readonly TransactionStatus[],
  {
    getTransaction,
    messenger,
  }: {
    getTransaction: (transactionId: string) => TransactionMeta | undefined;
    messenger: TransactionControllerMessenger;
  },
): Promise<void> {
  /** Returns true at an awaited status, false while the transaction is pending. */
  const test = (transaction: TransactionMeta | undefined): boolean => {
    // A rejected transaction is removed from the state at once.
    const status = transaction?.status ?? TransactionStatus.rejected;
    if (statuses.includes(status)) return true;
    if (!BAD_ENDS.includes(status)) return false;
    throw new Error(transaction?.error?.message ?? `Transaction ${transactionId} ${status}`);
  };
  if (test(getTransaction(transactionId))) return;

  await new Promise<void>((resolve, reject) => {
    const selectTransaction = ({ transactions }: TransactionControllerState) =>
      transactions.find(({ id }) => id === transactionId);
    const onChange = (transaction: TransactionMeta | undefined) => {
      try {
        if (!test(transaction)) return;
        resolve();
      } catch (error) {
        reject(error);
      }
      messenger.unsubscribe('TransactionController:stateChange', onChange);
    };
    messenger.subscribe('TransactionController:stateChange', onChange, selectTransaction);
  });
}
