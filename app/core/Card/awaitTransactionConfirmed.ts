/*
 * Waits for a transaction by looking at the controller's state at once and after each change,
 * until the followed record is confirmed or has ended without effect. There is no time limit.
 */
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';

const WITHOUT_EFFECT: readonly string[] = [
  TransactionStatus.dropped,
  TransactionStatus.failed,
  TransactionStatus.rejected,
];

/** Resolves with the confirmed transaction, or with the speed-up that replaced it. */
export function awaitTransactionConfirmed(transactionId: string): Promise<TransactionMeta> {
  const { controllerMessenger, context } = EngineHolder;
  return new Promise((resolve, reject) => {
    let id = transactionId;
    const end = (settle: () => void) => {
      controllerMessenger.unsubscribe('TransactionController:stateChange', look);
      settle();
    };
    const look = () => {
      const { transactions } = context.TransactionController.state;
      const replaced = transactions.find((transaction) => transaction.id === id);
      const replacement = transactions.find((transaction) => transaction.id === replaced?.replacedById);
      // A cancellation has other call data, so it does not count.
      const isSame = replacement?.txParams.data === replaced?.txParams.data;
      // The replacement counts only once the replaced transaction has ended without effect; until
      // then that one can still be confirmed.
      const record = replacement && isSame && WITHOUT_EFFECT.includes(replaced?.status ?? '') ? replacement : replaced;
      // Later looks start from the replacement, so a speed-up of a speed-up is followed too.
      if (record) id = record.id;
      // A rejected transaction is removed from the state.
      const status = record?.status ?? TransactionStatus.rejected;
      if (record && status === TransactionStatus.confirmed) end(() => resolve(record));
      else if (WITHOUT_EFFECT.includes(status)) end(() => reject(new Error(`The transaction was not done: ${status}`)));
    };
    controllerMessenger.subscribe('TransactionController:stateChange', look);
    // The state may already be final. Subscribing comes first, so that `end` has a subscription to
    // remove.
    look();
  });
}
