import type { Engine } from '../Engine';

/** Settles what the last run left unfinished; for that the networks have to be there. */
export function startTransactions({ context }: Engine): void {
  context.TransactionController.init();
}
