/*
 * Copies the given amount into the current transaction's fiat payment, again whenever the amount,
 * the transaction or the choice to pay with money changes.
 */
import { useEffect } from 'react';
import { Engine } from '~/core/Engine';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { useFiatPaymentChoice } from './useFiatPaymentChoice';

/** Requests quotes for buying the given amount, in dollars. */
export function useFiatAmount(amount: string | undefined): void {
  const transactionId = useTransactionMetadataRequest()?.id;
  const { paysWithMoney } = useFiatPaymentChoice();
  useEffect(() => {
    // An empty amount writes nothing, so an amount stored earlier stays in place.
    if (!transactionId || !paysWithMoney || !amount) return;
    Engine.context.TransactionPayController.updateFiatPayment({
      transactionId,
      callback: (payment) => {
        payment.amountFiat = amount;
      },
    });
  }, [transactionId, paysWithMoney, amount]);
}
