import { setupTransactionControllerListeners } from '../controllers/transaction-controller/setupTransactionControllerListeners';
import type { Engine } from '../Engine';

/** Settles what the last run left unfinished; for that the networks have to be there. */
export function startTransactions({ context, controllerMessenger }: Engine): void {
  setupTransactionControllerListeners({ messenger: controllerMessenger });
  context.TransactionController.init();
}
