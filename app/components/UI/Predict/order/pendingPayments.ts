import { isSameAddress, providerErrors } from '@nembra/primitives';
import { hasTransactionType, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { Engine } from '~/core/Engine';
import { readTransferUnits } from './transferUnits';

/** Those that the user has confirmed are on their way, whatever their record says in that moment. */
const accepted = new Set<string>();

/** Withdraws the payments that an account's sheet has prepared and nobody has confirmed. No other request is touched. */
export function rejectPendingTransactions(address: string): void {
  const { transactions } = Engine.context.TransactionController.state;
  for (const transaction of transactions) {
    const { id, status, txParams } = transaction;
    if (status !== TransactionStatus.unapproved || accepted.has(id) || !isSameAddress(txParams.from, address)) continue;
    if (!hasTransactionType(transaction, [TransactionType.predictDepositAndOrder])) continue;
    Engine.rejectPendingApproval(id, providerErrors.userRejectedRequest(), { ignoreMissing: true, logErrors: false });
  }
}

/** Confirms the payment of a bet. It resolves when the money has arrived. */
export function acceptPayment(transactionId: string) {
  accepted.add(transactionId);
  const options = { deleteAfterResult: true, waitForResult: true, handleErrors: false };
  return Engine.acceptPendingApproval(transactionId, undefined, options);
}

/** The sheet follows a frame later: what is confirmed has to be what it shows, for this bet and at this price. */
export function isPaymentAsShown(transactionId: string, { units, totalUsd }: { units: bigint; totalUsd: number }) {
  const { TransactionController, TransactionPayController } = Engine.context;
  const transaction = TransactionController.state.transactions.find(({ id }) => id === transactionId);
  const data = TransactionPayController.state.transactionData[transactionId];
  return (
    transaction !== undefined &&
    readTransferUnits(transaction) === units &&
    data?.isLoading === false &&
    Number(data.totals?.total.usd) <= totalUsd
  );
}

export const isPaymentWaiting = (transactionId: string | undefined): transactionId is string =>
  transactionId !== undefined && Engine.context.ApprovalController.hasRequest({ id: transactionId });
