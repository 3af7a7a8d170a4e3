import { useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import type { Holdings } from '~/hooks/useHoldings';
import {
  selectBalanceBySelectedAccountGroup,
  selectBalanceChangeBySelectedAccountGroup,
} from '~/selectors/assets/balances';
import type { BalanceBreakdownSlice } from './slices';

/** Value and daily change of the selected account's tokens on the enabled networks, including staked coins. */
export function useTokensSlice({ amounts, prices, isFirstReading }: Holdings): BalanceBreakdownSlice {
  const [selectBalance] = useState(() => selectBalanceBySelectedAccountGroup());
  const [selectChange] = useState(() => selectBalanceChangeBySelectedAccountGroup('1d'));
  const total = useSelector(selectBalance)?.totalBalanceInUserCurrency ?? 0;
  const change = useSelector(selectChange);

  return useMemo(() => {
    const knowledge = isFirstReading ? 'loading' : amounts === 'known' ? prices : amounts;
    const status = ({ loading: 'loading', unknown: 'error', known: 'ready' } as const)[knowledge];
    // An undefined change means that no asset reports one, which is not a change of 0.
    const hasChange = status === 'ready' && change && change.currentTotalInUserCurrency > 0;
    return {
      key: 'tokens',
      isVisible: true,
      status,
      valueFiat: status === 'ready' ? total : 0,
      delta: hasChange ? { amount: change.amountChangeInUserCurrency } : undefined,
    };
  }, [amounts, prices, isFirstReading, total, change]);
}
