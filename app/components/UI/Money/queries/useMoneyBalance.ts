import type { MoneyAccountSourcedBalance } from '@nembra/money-account-controller';
import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { useMoneyAccountInfo } from '~/components/UI/MoneyAccount';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectMoneyAccountVaultConfig } from '~/selectors/moneyAccountController';
import { MoneyAccountBalanceServiceQueryKeys } from '~/util/money';

/** While a screen shows it: the vault pays every second, and others may send something. */
const REFRESH_MS = 30_000;

export type MoneyBalance = {
  /** In dollars, one for each kUSD. Nothing until it has been read. */
  balance?: BigNumber;
  isLoading: boolean;
  /** It could not be read, and may be when it is tried again. */
  hasFailed: boolean;
  /** There is nobody to ask. */
  isUnavailable: boolean;
  /** The last known amount: it could not be read again since. */
  isOld: boolean;
  refetch(): Promise<unknown>;
};

/** All that lies in the money account. Never zero because it could not be read. */
export function useMoneyBalance(): MoneyBalance {
  const address = useMoneyAccountInfo().primaryMoneyAccount?.address;
  const hasVault = useSelector(selectMoneyAccountVaultConfig) !== undefined;
  const isOffline = useSelector(selectIsOffline);
  const { data, isError, isPending, refetch } = useQuery<MoneyAccountSourcedBalance>({
    queryKey: [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, address],
    enabled: address !== undefined && hasVault,
    refetchInterval: REFRESH_MS,
  });
  const total = new BigNumber(data?.totalBalance ?? Number.NaN);
  const balance = total.isFinite() ? total.shiftedBy(-KUSD_DECIMALS) : undefined;
  const isKnown = balance !== undefined;
  return {
    balance,
    isLoading: !isKnown && hasVault && isPending,
    hasFailed: !isKnown && isError && !isOffline,
    isUnavailable: !isKnown && (!hasVault || (isError && isOffline) || data !== undefined),
    isOld: isKnown && (isError || isOffline),
    refetch,
  };
}
