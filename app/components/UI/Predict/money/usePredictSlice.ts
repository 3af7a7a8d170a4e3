import { PREDICT_BALANCE_CHAIN_ID } from '@nembra/predict-controller';
import { isSameAddress } from '@nembra/primitives';
import { hasTransactionType, TransactionType } from '@nembra/transaction-controller';
import { useEffect, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { type BalanceBreakdownSlice, useFiatNormalizer } from '~/components/UI/Homepage';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { selectTransactions } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { whenIdle } from '~/util/whenIdle';
import { usePredictPortfolio } from '../portfolio/usePredictPortfolio';
import { usePredictAddress } from '../queries/selectedAccount';

const PAYMENTS = [TransactionType.predictDeposit, TransactionType.predictDepositAndOrder];

/**
 * The money at the venue, as a part of the wallet's total. Hidden while it is zero or loading, so that the home screen
 * never waits for the venue. If it cannot be read, users who have paid in see that their total is incomplete.
 */
export function usePredictSlice(): BalanceBreakdownSlice {
  const isEnabled = useSelector(selectPredictEnabledFlag);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  // Every user who has bet has this network; for others, the home screen must not add it.
  const hasNetwork = useSelector(
    (state: RootState) => selectNetworkConfigurationByChainId(state, PREDICT_BALANCE_CHAIN_ID) !== undefined,
  );
  const [isIdle, setIdle] = useState(false);
  useEffect(() => whenIdle(() => setIdle(true)), []);
  const { portfolioValue, error } = usePredictPortfolio({ enabled: isEnabled && mayAsk && hasNetwork && isIdle });
  const address = usePredictAddress() ?? '';
  const hasPaidIn = useSelector((state: RootState) =>
    selectTransactions(state).some(
      (transaction) =>
        transaction.status === 'confirmed' &&
        hasTransactionType(transaction, PAYMENTS) &&
        isSameAddress(transaction.txParams.from, address),
    ),
  );
  const isMissing = portfolioValue === undefined && error !== null && hasPaidIn;
  const { toUserCurrency } = useFiatNormalizer();
  return useMemo(() => {
    const value = isMissing ? undefined : toUserCurrency(portfolioValue);
    return {
      key: 'predict',
      isVisible: isEnabled && (isMissing || Number(portfolioValue) > 0),
      status: !isEnabled ? 'ineligible' : value === undefined ? 'error' : 'ready',
      valueFiat: isEnabled ? (value ?? 0) : 0,
    };
  }, [isEnabled, isMissing, portfolioValue, toUserCurrency]);
}
