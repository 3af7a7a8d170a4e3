/*
 * Checks whether the payment prepared in the current transaction belongs to the bet on screen, and
 * passes on its state only if it does. The transaction's transfer amount is compared with the
 * preview's cost, and the quoted pay token with the selected one. Readiness, alert and total all
 * depend on that one result.
 */
import { getBuyPaymentInCents, type OrderPreview } from '@nembra/predict-controller';
import { useSelector } from 'react-redux';
import { useBlockingPayAlert, useTransactionPayQuoteState } from '~/components/UI/TransactionPay';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectTransactionPayQuotesByTransactionId } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';
import { isMatchingPayToken } from '~/util/pay';
import { readTransferUnits, toUnits } from './transferUnits';
import { usePredictPaymentToken } from './usePredictPaymentToken';

/** The prepared payment with another token: whether it matches this bet, and what it costs. */
export function usePaymentOfBet(preview: OrderPreview | undefined) {
  const transaction = useTransactionMetadataRequest();
  const { selectedPaymentToken } = usePredictPaymentToken();
  const { payToken, totals } = useTransactionPayQuoteState();
  const { blockingAlertMessage, isSettling } = useBlockingPayAlert();
  const hasQuotes =
    useSelector((state: RootState) => selectTransactionPayQuotesByTransactionId(state, transaction?.id)).length > 0;
  // A transaction prepared for an earlier stake fails here as soon as the preview's cost differs.
  // With the balance selected the token is null, so nothing matches.
  const isForThisBet =
    preview !== undefined &&
    transaction !== undefined &&
    readTransferUnits(transaction) === toUnits(getBuyPaymentInCents(preview)) &&
    selectedPaymentToken !== null &&
    isMatchingPayToken(payToken, selectedPaymentToken as never);
  // While this is false, callers get isSettling without an alert or total, so figures for another
  // amount or token do not appear.
  const isPriced = isForThisBet && !isSettling;
  return {
    /** Whether it can be confirmed now. */
    isReady: isPriced && hasQuotes && blockingAlertMessage === undefined,
    isSettling: !isPriced,
    blockingAlertMessage: isPriced ? blockingAlertMessage : undefined,
    /** In dollars, including all costs of the payment. */
    totalUsd: isPriced && totals ? Number(totals.total.usd) : undefined,
  };
}
