import type { TransactionMeta } from '@nembra/transaction-controller';
import { validateRequest } from '~/core/SecurityAlerts';

/** The verdict has gone with the old data, and a lower limit for a thief is still one for a thief. */
export function screenEditedTransaction({ id, origin, ...transaction }: TransactionMeta): void {
  void validateRequest(
    { id, jsonrpc: '2.0', method: 'eth_sendTransaction', origin, params: [transaction.txParams] },
    { transactionMeta: { id, ...transaction } },
  );
}
