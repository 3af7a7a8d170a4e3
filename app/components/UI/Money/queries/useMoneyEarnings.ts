/*
 * Reads the interest of the primary money account for the chosen window and returns it in dollars.
 * The query waits until both the account and the vault address are known, and both are part of its
 * key with the window, so each combination is cached separately.
 */
import type { MoneyInterest } from '@nembra/money-account-controller';
import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { useMoneyAccountInfo } from '~/components/UI/MoneyAccount';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { selectMoneyAccountVaultConfig } from '~/selectors/moneyAccountController';
import { MoneyAccountApiDataServiceQueryKeys } from '~/util/money';

const STALE_AFTER_MS = 60_000;

/** Earnings of the last month or since the beginning, in dollars. */
export function useMoneyEarnings(window: 'month' | 'lifetime') {
  const address = useMoneyAccountInfo().primaryMoneyAccount?.address;
  const vaultAddress = useSelector(selectMoneyAccountVaultConfig)?.boringVault;
  const { data, isPending, refetch } = useQuery<MoneyInterest>({
    queryKey: [MoneyAccountApiDataServiceQueryKeys.FETCH_INTEREST, address, { vaultAddress, window }],
    enabled: address !== undefined && vaultAddress !== undefined,
    staleTime: STALE_AFTER_MS,
  });
  // A missing interest becomes NaN and ends as undefined, not as zero earnings.
  const earned = new BigNumber(data?.interest ?? Number.NaN);
  // A disabled query stays pending, so without a vault `isPending` alone would show loading for
  // ever.
  return {
    earned: earned.isFinite() ? earned.shiftedBy(-KUSD_DECIMALS) : undefined,
    isLoading: isPending && vaultAddress !== undefined,
    refetch,
  };
}
