import { isSameAddress, providerErrors } from '@nembra/primitives';
import { hasTransactionType, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { Engine } from '~/core/Engine';
import { readTransferUnits } from './transferUnits';

/** Payments that the user has confirmed. They must not be rejected, even while their status is still unapproved. */
const accepted = new Set<string>();

/** Rejects the account's prepared payments that the user has not confirmed. Other requests are not affected. */
export function rejectPendingTransactions(address: string): void {
  const { transactions } = Engine.context.TransactionController.state;
  for (const transaction of transactions) {
    const { id, status, txParams } = transaction;
    if (status !== TransactionStatus.unapproved || accepted.has(id) || !isSameAddress(txParams.from, address)) continue;
    if (!hasTransactionType(transaction, [TransactionType.predictDepositAndOrder])) continue;
    Engine.rejectPendingApproval(id, providerErrors.userRejectedRequest(), { ignoreMissing: true, logErrors: false });
  }
}

/** Confirms the payment for a bet, and resolves when the money has arrived. */
export function acceptPayment(transactionId: string) {
  accepted.add(transactionId);
  const options = { deleteAfterResult: true, waitForResult: true, handleErrors: false };
  return Engine.acceptPendingApproval(transactionId, undefined, options);
}

/**
 * The sheet renders slightly later than the state changes, so this checks that the payment matches the shown bet and
 * price. If a renewal of the price has just begun, the displayed one is still there, and an approved payment keeps it.
 */
export function isPaymentAsShown(transactionId: string, { units, totalUsd }: { units: bigint; totalUsd: number }) {
  const { TransactionController, TransactionPayController } = Engine.context;
  const transaction = TransactionController.state.transactions.find(({ id }) => id === transactionId);
  const data = TransactionPayController.state.transactionData[transactionId];
  return (
    transaction !== undefined &&
    readTransferUnits(transaction) === units &&
    Boolean(data?.quotes?.length) &&
    Number(data?.totals?.total.usd) <= totalUsd
  );
}

export const isPaymentWaiting = (transactionId: string | undefined): transactionId is string =>
  transactionId !== undefined && Engine.context.ApprovalController.hasRequest({ id: transactionId });
