import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { type BalanceBreakdownSlice, useFiatNormalizer } from '~/components/UI/Homepage';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { selectTransactions } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { isMoneyDepositTx, MoneyAccountBalanceServiceQueryKeys } from '~/util/money';
import { useMoneyAccountInfo } from './useMoneyAccountInfo';

const selectHasDeposited = (state: RootState) => selectTransactions(state).some(isMoneyDepositTx);

/** The money account's share of the total balance. The home waits for it only if the user has ever made a deposit. */
export function useMoneySlice(): BalanceBreakdownSlice {
  const { isMoneyAccountFeatureEnabled, primaryMoneyAccount } = useMoneyAccountInfo();
  const address = primaryMoneyAccount?.address;
  const isEligible = isMoneyAccountFeatureEnabled && address !== undefined;
  const { data, isError } = useQuery<{ totalBalance?: string }>({
    queryKey: [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, address],
    enabled: isEligible,
  });
  const hasDeposited = useSelector(selectHasDeposited);
  const { toUserCurrency } = useFiatNormalizer();
  const total = data?.totalBalance;
  return useMemo(() => {
    const dollars = new BigNumber(total ?? Number.NaN).shiftedBy(-KUSD_DECIMALS);
    const isKnown = dollars.isFinite();
    const value = isKnown ? toUserCurrency(dollars.toNumber()) : undefined;
    const isUnknown = value === undefined;
    return {
      key: 'money',
      isVisible: isEligible && (isKnown ? dollars.isGreaterThan(0) : hasDeposited),
      status: !isEligible ? 'ineligible' : !isUnknown ? 'ready' : isKnown || isError ? 'error' : 'loading',
      valueFiat: isEligible ? (value ?? 0) : 0,
    };
  }, [total, isEligible, isError, hasDeposited, toUserCurrency]);
}
