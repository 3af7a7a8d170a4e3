import type { VaultApyAverages, VaultDailyApy } from '@nembra/earn-controller';
import { useCallback, useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { pooledStakingSelectors } from '~/selectors/earnController';
import { AppLogger } from '~/util/logger';

export const DEFAULT_VAULT_APY_AVERAGES: VaultApyAverages = {
  oneDay: '0',
  oneWeek: '0',
  oneMonth: '0',
  threeMonths: '0',
  sixMonths: '0',
  oneYear: '0',
};
const NO_APYS: VaultDailyApy[] = [];

/** Runs a refresh. When it fails, the values already read stay. */
function useVaultRefresh(ask: () => Promise<unknown>, failure: string) {
  const [isLoading, setIsLoading] = useState(false);
  const [error, setError] = useState<string>();
  const refresh = useCallback(async () => {
    setIsLoading(true);
    setError(undefined);
    try {
      await ask();
    } catch (cause) {
      AppLogger.error(cause, failure);
      setError(failure);
    } finally {
      setIsLoading(false);
    }
  }, [ask, failure]);
  return { isLoading, error, refresh };
}

const earn = () => EngineHolder.context.EarnController;

/** Chain ids are decimal. */
export function useVaultMetadata(chainId: number) {
  const ask = useCallback(() => earn().refreshPooledStakingVaultMetadata(chainId), [chainId]);
  const { isLoading, error, refresh } = useVaultRefresh(ask, 'Failed to fetch vault metadata');
  const apy = useSelector(pooledStakingSelectors.selectVaultApyForChain(chainId));
  return {
    vaultMetadata: useSelector(pooledStakingSelectors.selectVaultMetadataForChain(chainId)),
    annualRewardRate: apy?.apyPercentString ?? '',
    annualRewardRateDecimal: apy?.apyDecimal ?? 0,
    refreshVaultMetadata: refresh,
    isLoadingVaultMetadata: isLoading,
    error,
  };
}

export function useVaultApyAverages(chainId: number) {
  const ask = useCallback(() => earn().refreshPooledStakingVaultApyAverages(chainId), [chainId]);
  const { isLoading, error, refresh } = useVaultRefresh(ask, 'Failed to fetch pooled staking vault APY averages');
  return {
    vaultApyAverages:
      useSelector(pooledStakingSelectors.selectVaultApyAveragesForChain(chainId)) ?? DEFAULT_VAULT_APY_AVERAGES,
    refreshVaultApyAverages: refresh,
    isLoadingVaultApyAverages: isLoading,
    error,
  };
}

export function useVaultApys(chainId: number) {
  const ask = useCallback(() => earn().refreshPooledStakingVaultDailyApys({ chainId }), [chainId]);
  const { isLoading, error, refresh } = useVaultRefresh(ask, 'Failed to fetch pooled staking vault APYs');
  return {
    vaultApys: useSelector(pooledStakingSelectors.selectVaultDailyApysForChain(chainId)) ?? NO_APYS,
    refreshVaultApys: refresh,
    isLoadingVaultApys: isLoading,
    error,
  };
}

export function useStakingEligibility() {
  const ask = useCallback(() => earn().refreshEarnEligibility(), []);
  const { isLoading, error, refresh } = useVaultRefresh(ask, 'Failed to fetch pooled staking eligibility');
  return {
    isEligible: useSelector(pooledStakingSelectors.selectEligibility),
    isLoadingEligibility: isLoading,
    error,
    refreshPooledStakingEligibility: refresh,
  };
}
