import type { OpenCardOrder } from '@nembra/card-controller';
import { isSameHex } from '@nembra/primitives';
import {
  isOnItsWay,
  parseStandardTokenTransactionData,
  type TransactionMeta,
  TransactionStatus,
} from '@nembra/transaction-controller';

/**
 * Finds the wallet's own payment of a card order, unless it has failed. The issuer may take a while to book it, and the
 * user must not pay again until then.
 */
export function findOrderPayment(
  order: OpenCardOrder | undefined,
  transactions: readonly TransactionMeta[],
): TransactionMeta | undefined {
  const { receivers = [] } = order ?? {};
  const payments = transactions.filter(
    ({ status, time, txParams, nestedTransactions = [] }) =>
      (isOnItsWay(status) || status === TransactionStatus.confirmed) &&
      [txParams, ...nestedTransactions].some(({ to, data }) => {
        const call = parseStandardTokenTransactionData(data);
        const recipient = call ? call.args._to : to;
        return receivers.some(({ address, askedAt }) => time >= askedAt && isSameHex(address, recipient as string));
      }),
  );
  // The user may have paid again instead of signing a payment that was left unsigned.
  return payments.find(({ isAwaitingSigner }) => !isAwaitingSigner) ?? payments[0];
}
