import type { TransactionMeta } from '@nembra/transaction-controller';
import { Engine } from '~/core/Engine';

/**
 * Whether the transaction to be signed still equals the one on the screen: the store is updated a frame after the
 * controller.
 */
export function isAsDrawn({ id, ...drawn }: TransactionMeta): boolean {
  const current = Engine.context.TransactionController.state.transactions.find((transaction) => transaction.id === id);
  return current !== undefined && describe(current) === describe(drawn);
}

/** The signed fields, and who pays which fee. */
function describe(transaction: Omit<TransactionMeta, 'id'>): string {
  const { gasFeeTokens, isGasFeeSponsored, selectedGasFeeToken, txParams } = transaction;
  return JSON.stringify([txParams, selectedGasFeeToken && gasFeeTokens, selectedGasFeeToken, isGasFeeSponsored]);
}
