import type { TransactionMeta } from '@nembra/transaction-controller';
import { Engine } from '~/core/Engine';

/** Whether what would be signed now is what the screen was drawn from: the store follows the controller a frame later. */
export function isAsDrawn({ id, ...drawn }: TransactionMeta): boolean {
  const current = Engine.context.TransactionController.state.transactions.find((transaction) => transaction.id === id);
  return current !== undefined && describe(current) === describe(drawn);
}

/** What is signed, and who pays the fee how much. */
function describe(transaction: Omit<TransactionMeta, 'id'>): string {
  const { gasFeeTokens, isGasFeeSponsored, selectedGasFeeToken, txParams } = transaction;
  return JSON.stringify([txParams, selectedGasFeeToken && gasFeeTokens, selectedGasFeeToken, isGasFeeSponsored]);
}
