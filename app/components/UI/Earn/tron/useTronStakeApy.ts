import { ChainId, TronStakingApiService, TronWitnessType } from '@nembra/earn-controller';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { HOUR } from '~/constants/time';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { formatPercent } from '~/util/earn';

export const FetchStatus = { Initial: 'initial', Fetching: 'fetching', Fetched: 'fetched', Error: 'error' } as const;
export type FetchStatus = (typeof FetchStatus)[keyof typeof FetchStatus];

export type TronStakeApy = {
  fetchStatus: FetchStatus;
  errorMessage?: string;
  /** In percent. */
  apr?: string;
  apyDecimal?: number;
  apyPercent?: string;
};

/** What staked TRX earns in a year: the best rate among those whom a stake can vote for. */
export function useTronStakeApy({ isEnabled = true } = {}): TronStakeApy {
  const mayAsk = useSelector(selectBasicFunctionalityEnabled) && isEnabled;
  const {
    data: apr,
    error,
    isLoading,
  } = useQuery({
    queryKey: ['earn', 'tronStakeApy'],
    queryFn: fetchBestRate,
    enabled: mayAsk,
    staleTime: HOUR,
  });
  if (apr === undefined) {
    if (error) return { fetchStatus: FetchStatus.Error, errorMessage: error.message };
    return { fetchStatus: isLoading ? FetchStatus.Fetching : FetchStatus.Initial };
  }
  const apyDecimal = Number(apr) / 100;
  return { fetchStatus: FetchStatus.Fetched, apr, apyDecimal, apyPercent: formatPercent(apr) };
}

async function fetchBestRate(): Promise<string> {
  const service = new TronStakingApiService({ url: buildSettings.stakingUrl });
  const { witnesses } = await service.getWitnesses(ChainId.TRON_MAINNET, TronWitnessType.SUPER_REPRESENTATIVE);
  const best = witnesses.reduce((rate, { annualizedRate }) => Math.max(rate, Number(annualizedRate)), 0);
  return String(best);
}
