import { TransactionType } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectRelayFixedSpread } from '~/selectors/featureFlagController/pay';
import { isSubsidizedSource, resolveTransactionType } from '~/util/pay';
import { useTransactionPayToken } from '../state/payData';

const MONEY_TYPES = [TransactionType.moneyAccountDeposit, TransactionType.moneyAccountWithdraw];

/** Whether the selected token can be moved into or out of the money account without a fee. */
export function useMoneyNoFeeTokens(): { isMoneyNoFeeToken: boolean } {
  const isMoney = resolveTransactionType(useTransactionMetadataRequest(), MONEY_TYPES) !== undefined;
  const { payToken } = useTransactionPayToken();
  const routes = useSelector(selectRelayFixedSpread);
  return { isMoneyNoFeeToken: isMoney && payToken !== undefined && isSubsidizedSource(routes, payToken) };
}
