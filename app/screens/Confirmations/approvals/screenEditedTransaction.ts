import type { TransactionMeta } from '@nembra/transaction-controller';
import { validateRequest } from '~/core/SecurityAlerts';

/**
 * Screens a transaction again after an edit, which has cleared its verdict: a lower limit for a thief is still
 * dangerous.
 */
export function screenEditedTransaction({ id, origin, ...transaction }: TransactionMeta): void {
  void validateRequest(
    { id, jsonrpc: '2.0', method: 'eth_sendTransaction', origin, params: [transaction.txParams] },
    { transactionMeta: { id, ...transaction } },
  );
}
