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
 * Resolves once all calls of the dapp's batches are sent. Call it before the user is taken to the dapp: the next call
 * may need the user here, and the phone may halt the wallet once it is left.
 */
export async function untilBatchesEnd(origin: string): Promise<void> {
  await untilTransactions(
    ({ transactionBatches, transactions }) =>
      !transactionBatches.some(({ hasStopped, id, origin: owner }) => {
        const calls = transactions.filter(({ batchId }) => batchId === id);
        // A relay may give a call back, which this phone then sends.
        const isSent = calls.some(
          ({ batchStep, submittedTime }) => submittedTime && batchStep?.step === batchStep?.count,
        );
        return owner === origin && !hasStopped && calls.length > 0 && !isSent;
      }),
  );
}
