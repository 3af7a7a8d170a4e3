/*
 * Picks the amount a bet can draw on: the venue balance, or the dollar value of the pay token.
 */
import { useTransactionPayQuoteState } from '~/components/UI/TransactionPay';
import { usePredictBalance } from '../queries/usePredictBalance';
import { usePredictPaymentToken } from './usePredictPaymentToken';

/** The dollars available for a bet. */
export function usePredictBuyAvailableBalance() {
  const { data: balance = 0, isLoading: isBalanceLoading } = usePredictBalance();
  const { isPredictBalanceSelected } = usePredictPaymentToken();
  const { payToken } = useTransactionPayQuoteState();
  // Until a pay token is known, the balance stands in. A balanceUsd that is not numeric gives NaN,
  // which becomes 0.
  const availableBalance = isPredictBalanceSelected || !payToken ? balance : Number(payToken.balanceUsd) || 0;
  return { availableBalance, isBalanceLoading, isPredictBalanceSelected };
}
