import { useEffect, useRef } from 'react';
import { createProjectLogger } from '~/util/logger';
import { useTransactionPayFiatPayment } from './payData';
import { useTransactionConfirm } from './useTransactionConfirm';

const log = createProjectLogger('transaction-pay-auto-fiat-submission');

/** Confirms the transaction automatically once the user has ordered the coin that pays. */
export function useTransactionPayAutoFiatSubmission(): void {
  const { orderId, selectedPaymentMethodId } = useTransactionPayFiatPayment() ?? {};
  const { onConfirm } = useTransactionConfirm();
  const submitted = useRef(new Set<string>());

  useEffect(() => {
    if (!orderId || !selectedPaymentMethodId || submitted.current.has(orderId)) return;
    submitted.current.add(orderId);
    onConfirm({ existingOrderId: orderId }).catch((error) => {
      submitted.current.delete(orderId);
      log('Failed to auto-submit fiat transaction', error);
    });
  }, [orderId, selectedPaymentMethodId, onConfirm]);
}
