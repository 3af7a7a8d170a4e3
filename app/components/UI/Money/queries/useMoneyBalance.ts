import type { MoneyAccountSourcedBalance } from '@nembra/money-account-controller';
import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { useMoneyAccountInfo } from '~/components/UI/MoneyAccount';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectMoneyAccountVaultConfig } from '~/selectors/moneyAccountController';
import { MoneyAccountBalanceServiceQueryKeys } from '~/util/money';

/** Refresh interval while a screen shows the balance: it earns every second, and may receive transfers. */
const REFRESH_MS = 30_000;

export type MoneyBalance = {
  /** In dollars; one kUSD counts as one dollar. Undefined until it has been read. */
  balance?: BigNumber;
  isLoading: boolean;
  /** The balance could not be read. A retry may succeed. */
  hasFailed: boolean;
  /** The balance cannot be read now: the phone is offline, or no vault is configured. */
  isUnavailable: boolean;
  /** The last known balance, because a newer one could not be read. */
  isOld: boolean;
  refetch(): Promise<unknown>;
};

/** The total balance of the money account. A failed read is never shown as zero. */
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
