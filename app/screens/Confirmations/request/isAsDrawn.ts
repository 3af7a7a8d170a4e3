import type { TransactionMeta } from '@nembra/transaction-controller';
import { Engine } from '~/core/Engine';

/** Whether what would be signed now is what the screen was drawn from: the store follows the controller a frame later. */
export function isAsDrawn({ id, txParams }: TransactionMeta): boolean {
  const current = Engine.context.TransactionController.state.transactions.find((transaction) => transaction.id === id);
  return JSON.stringify(current?.txParams) === JSON.stringify(txParams);
}
