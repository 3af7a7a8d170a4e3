import type { TransactionControllerState } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';

/** Resolves with the transactions as soon as they meet the condition. */
export function untilTransactions(
  isMet: (state: TransactionControllerState) => boolean,
): Promise<TransactionControllerState> {
  const { context, controllerMessenger } = EngineHolder;
  return new Promise((resolve) => {
    const look = () => {
      const { state } = context.TransactionController;
      if (!isMet(state)) return;
      controllerMessenger.unsubscribe('TransactionController:stateChange', look);
      resolve(state);
    };
    controllerMessenger.subscribe('TransactionController:stateChange', look);
    look();
  });
}

/**
 * Resolves once no batch of the dapp is being sent. Call it before the user is taken to the dapp: the next call may
 * need the user here, and the phone may halt the wallet once it is left.
 */
export async function untilBatchesEnd(origin: string): Promise<void> {
  await untilTransactions(
    ({ transactionBatches, transactions }) =>
      !transactionBatches.some(
        (batch) =>
          batch.origin === origin && !batch.hasStopped && transactions.some(({ batchId }) => batchId === batch.id),
      ),
  );
}
