import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectBalanceBySelectedAccountGroup } from '~/selectors/assets/balances';
import { useFormatters } from '~/util/intl';

/** The selected account's total value on all networks; undefined until it is known. */
export function useSelectedAccountMultichainBalances(): { displayBalance?: string } {
  const { formatCurrency } = useFormatters();
  const balance = useSelector(useMemo(() => selectBalanceBySelectedAccountGroup(), []));
  if (!balance?.userCurrency) return {};
  return { displayBalance: formatCurrency(balance.totalBalanceInUserCurrency, balance.userCurrency) };
}
