import { isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { getPayTransactionType } from '~/util/pay';

const ON_ITS_WAY: readonly string[] = [
  TransactionStatus.approved,
  TransactionStatus.signed,
  TransactionStatus.submitted,
];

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
      ON_ITS_WAY.includes(transaction.status) &&
      isSameHex(transaction.txParams.from, payer) &&
      (transaction.paysFor !== undefined || getPayTransactionType(transaction) !== undefined) &&
      !transaction.relay?.isHandedOver,
  );
}
