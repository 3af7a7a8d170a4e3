import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectBalanceBySelectedAccountGroup } from '~/selectors/assets/balances';
import { useFormatters } from '~/util/intl';

/** What the selected account holds on all networks together; no text while that is not known. */
export function useSelectedAccountMultichainBalances(): { displayBalance?: string } {
  const { formatCurrency } = useFormatters();
  const balance = useSelector(useMemo(() => selectBalanceBySelectedAccountGroup(), []));
  if (!balance?.userCurrency) return {};
  return { displayBalance: formatCurrency(balance.totalBalanceInUserCurrency, balance.userCurrency) };
}
