import { isSameAddress, providerErrors } from '@nembra/primitives';
import { hasTransactionType, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { Engine } from '~/core/Engine';

/** Withdraws the payments that an account's sheet has prepared and nobody has confirmed. No other request is touched. */
export function rejectPendingTransactions(address: string): void {
  const { transactions } = Engine.context.TransactionController.state;
  for (const transaction of transactions) {
    const { id, status, txParams } = transaction;
    if (status !== TransactionStatus.unapproved || !isSameAddress(txParams.from, address)) continue;
    if (!hasTransactionType(transaction, [TransactionType.predictDepositAndOrder])) continue;
    Engine.rejectPendingApproval(id, providerErrors.userRejectedRequest(), { ignoreMissing: true, logErrors: false });
  }
}

/** Confirms the payment of a bet. It resolves when the money has arrived. */
export const acceptPayment = (transactionId: string) =>
  Engine.acceptPendingApproval(transactionId, undefined, {
    deleteAfterResult: true,
    waitForResult: true,
    handleErrors: false,
  });

export const isPaymentWaiting = (transactionId: string | undefined): transactionId is string =>
  transactionId !== undefined && Engine.context.ApprovalController.hasRequest({ id: transactionId });
