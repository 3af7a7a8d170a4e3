/*
 * Reads the current rate of the vault, once one is configured, and returns it both as a number and
 * as text ready to show.
 */
import type { VaultApy } from '@nembra/money-account-controller';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { selectMoneyAccountVaultConfig } from '~/selectors/moneyAccountController';
import { formatPercent } from '~/util/earn';
import { MoneyAccountBalanceServiceQueryKeys } from '~/util/money';

const STALE_AFTER_MS = 5 * 60_000;

/** Current yearly rate of the savings vault. Undefined while it is unknown. */
export function useVaultApy(): { apy?: number; apyText?: string; isLoading: boolean } {
  const hasVault = useSelector(selectMoneyAccountVaultConfig) !== undefined;
  const { data, isPending } = useQuery<VaultApy>({
    queryKey: [MoneyAccountBalanceServiceQueryKeys.GET_VAULT_APY],
    enabled: hasVault,
    staleTime: STALE_AFTER_MS,
  });
  // NaN or an infinite rate counts as unknown, so neither the number nor the text is given.
  const apy = data && Number.isFinite(data.apy) ? data.apy : undefined;
  // The rate is a fraction: 0.045 is passed to the formatter as 4.5.
  return {
    apy,
    apyText: apy === undefined ? undefined : formatPercent(apy * 100, 2),
    isLoading: hasVault && isPending,
  };
}
