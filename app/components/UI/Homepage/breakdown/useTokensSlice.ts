import { useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import type { Holdings } from '~/hooks/useHoldings';
import {
  selectBalanceBySelectedAccountGroup,
  selectBalanceChangeBySelectedAccountGroup,
} from '~/selectors/assets/balances';
import type { BalanceBreakdownSlice } from './slices';

/** What the selected account's tokens are worth on the enabled networks, staked coins included, and the day's change. */
export function useTokensSlice({ amounts, prices }: Holdings): BalanceBreakdownSlice {
  const [selectBalance] = useState(() => selectBalanceBySelectedAccountGroup());
  const [selectChange] = useState(() => selectBalanceChangeBySelectedAccountGroup('1d'));
  const total = useSelector(selectBalance)?.totalBalanceInUserCurrency ?? 0;
  const change = useSelector(selectChange);

  return useMemo(() => {
    const knowledge = amounts === 'known' ? prices : amounts;
    const status = ({ loading: 'loading', unknown: 'error', known: 'ready' } as const)[knowledge];
    // Nothing in the change means that no asset has one, which is not the same as a change of 0.
    const hasChange = status === 'ready' && change && change.currentTotalInUserCurrency > 0;
    return {
      key: 'tokens',
      isVisible: true,
      status,
      valueFiat: status === 'ready' ? total : 0,
      delta: hasChange ? { amount: change.amountChangeInUserCurrency } : undefined,
    };
  }, [amounts, prices, total, change]);
}
