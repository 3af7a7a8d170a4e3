import type { RampsPaymentMethod } from '@nembra/ramps-controller';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectPaymentMethods } from '~/selectors/rampsController';
import { useTransactionPayFiatPayment } from '../state/payData';

type FiatPaymentChoice = {
  /** Whether a card or bank account pays, in place of a token. */
  paysWithMoney: boolean;
  methods: readonly RampsPaymentMethod[];
  selectedMethod?: RampsPaymentMethod;
  /** Without an id, a token pays again. */
  chooseMethod(id: string | undefined): void;
};

export function useFiatPaymentChoice(): FiatPaymentChoice {
  const transactionId = useTransactionMetadataRequest()?.id;
  const selectedId = useTransactionPayFiatPayment()?.selectedPaymentMethodId;
  const { data: methods } = useSelector(selectPaymentMethods);
  const chooseMethod = useCallback(
    (id: string | undefined) => {
      if (!transactionId) return;
      const { TransactionPayController } = Engine.context;
      if (id) TransactionPayController.updateTransactionConfig({ transactionId, paymentOverride: undefined });
      TransactionPayController.updateFiatPayment({
        transactionId,
        callback: (payment) => {
          // An ordered purchase has been paid, so its method can no longer change.
          if (!payment.orderId) payment.selectedPaymentMethodId = id;
        },
      });
    },
    [transactionId],
  );
  return {
    paysWithMoney: selectedId !== undefined,
    methods,
    selectedMethod: selectedId === undefined ? undefined : methods.find(({ id }) => id === selectedId),
    chooseMethod,
  };
}
