import { isSameHex } from '@nembra/primitives';
import { isOnItsWay, type TransactionMeta } from '@nembra/transaction-controller';
import { getPayTransactionType } from '~/util/pay';

/**
 * An earlier payment of the account that has not been sent yet, so that the balance still includes its amount. Payments
 * that a service is completing are ignored, because they may take days.
 */
export function findEarlierPayment(
  transactions: readonly TransactionMeta[],
  { transactionId, payer }: { transactionId: string; payer: string | undefined },
): TransactionMeta | undefined {
  return transactions.find(
    (transaction) =>
      transaction.id !== transactionId &&
      transaction.paysFor !== transactionId &&
      isOnItsWay(transaction.status) &&
      isSameHex(transaction.txParams.from, payer) &&
      (transaction.paysFor !== undefined || getPayTransactionType(transaction) !== undefined) &&
      !transaction.relay?.isHandedOver,
  );
}
