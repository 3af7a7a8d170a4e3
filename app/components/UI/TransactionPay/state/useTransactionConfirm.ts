import { TransactionStatus } from '@nembra/transaction-controller';
import { useCallback, useContext, useLayoutEffect, useRef } from 'react';
import { Engine } from '~/core/Engine';
import { ConfirmationContext, useCurrentApprovalRequest, useTransactionMetadataRequest } from '~/screens/Confirmations';

type ConfirmOptions = {
  /** The order with which the user has already bought the coin that pays. */
  existingOrderId?: string;
};

/** Confirms the transaction like the standard button, for screens that have their own. */
export function useTransactionConfirm(): { onConfirm(options?: ConfirmOptions): Promise<void> } {
  const confirmation = useContext(ConfirmationContext);
  const { onConfirm: accept } = useCurrentApprovalRequest();
  const transactionId = useTransactionMetadataRequest()?.id;
  const latest = useRef(async (_options: ConfirmOptions) => {});
  useLayoutEffect(() => {
    latest.current = async ({ existingOrderId }) => {
      const { TransactionController, TransactionPayController } = Engine.context;
      const transaction = TransactionController.state.transactions.find(({ id }) => id === transactionId);
      // An order outlives the screen, so on a new screen its transaction may already be confirmed.
      if (!transaction || transaction.status !== TransactionStatus.unapproved) return;
      const { fiatPayment } = TransactionPayController.state.transactionData[transaction.id] ?? {};
      if (existingOrderId !== fiatPayment?.orderId) throw new Error('The order belongs to another payment');
      if (!confirmation) await accept();
      else if (!(await confirmation.confirm())) throw new Error('The transaction was not confirmed');
    };
  });
  const onConfirm = useCallback((options: ConfirmOptions = {}) => latest.current(options), []);
  return { onConfirm };
}
