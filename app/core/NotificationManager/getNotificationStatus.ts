import { buildTransactionGroup, hasMovedNothing, isCancellation, wasCancelTooLate } from '@nembra/activity-formatting';
import { isPayment, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import type { TransactionNotificationStatus } from '~/constants/notifications';

/**
 * Returns what the toast says about a transaction. Undefined if there is nothing to say yet, or if the toast about
 * another transaction with its nonce says it.
 */
export function getNotificationStatus(
  transaction: TransactionMeta,
  sameNonce: readonly TransactionMeta[],
): TransactionNotificationStatus | undefined {
  const isCancel = isCancellation(transaction, sameNonce);
  switch (transaction.status) {
    case 'signed':
      // A relay has the transaction, and the user has nothing left to do.
      return transaction.relay?.isHandedOver ? 'pending' : undefined;
    case 'submitted':
      return transaction.type === TransactionType.retry && !isCancel ? 'speedup' : 'pending';
    case 'confirmed':
      if (hasMovedNothing(transaction)) return 'error';
      return isCancel ? 'cancelled' : 'success';
    case 'failed': {
      // If a speed-up was never sent, the payment itself is still on its way.
      const isUnsentSpeedUp = transaction.type === TransactionType.retry && !transaction.txReceipt;
      return isUnsentSpeedUp && sameNonce.some(({ status }) => status === 'submitted') ? undefined : 'error';
    }
    case 'dropped':
      // Another transaction with this nonce is in a block, or about to be.
      return sameNonce.some(({ txReceipt, status }) => txReceipt || status === 'submitted') ? undefined : 'error';
    default:
      return undefined;
  }
}

export function getCancelNews(sameNonce: readonly TransactionMeta[]): 'sent' | 'too-late' | undefined {
  const group = buildTransactionGroup(sameNonce);
  if (group?.hasCancelled) return 'sent';
  return group && wasCancelTooLate(group) ? 'too-late' : undefined;
}

/** Whether the first transaction with a nonce is a payment. A speed-up has a type of its own. */
export function isNonceOfPayment(sameNonce: readonly TransactionMeta[]): boolean {
  return isPayment(buildTransactionGroup(sameNonce)?.initialTransaction.type);
}
