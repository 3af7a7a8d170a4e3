import { setupTransactionControllerListeners } from '../controllers/transaction-controller/setupTransactionControllerListeners';
import type { Engine } from '../Engine';

/** Resumes transactions that the last run left unfinished. This needs the networks. */
export function startTransactions({ context, controllerMessenger }: Engine): void {
  setupTransactionControllerListeners({ messenger: controllerMessenger });
  context.TransactionController.init();
}
