import { ChainId, TronStakingApiService, type TronWitness, TronWitnessType } from '@nembra/earn-controller';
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
  /** In percent. */
  apr?: string;
  /** The representative whose voters earn this rate. */
  witness?: string;
  apyDecimal?: number;
  apyPercent?: string;
  /** Fetches the rate again after a failure. */
  retry(): void;
};

/** Yearly rate of staked TRX: that of the representative whose voters earn the most. */
export function useTronStakeApy({ isEnabled = true } = {}): TronStakeApy {
  const mayAsk = useSelector(selectBasicFunctionalityEnabled) && isEnabled;
  const {
    data: best,
    error,
    isFetching,
    refetch,
  } = useQuery({
    queryKey: ['earn', 'tronStakeApy'],
    queryFn: fetchBestWitness,
    enabled: mayAsk,
    staleTime: HOUR,
  });
  const retry = () => {
    if (mayAsk) void refetch();
  };
  if (best === undefined) {
    if (isFetching) return { fetchStatus: FetchStatus.Fetching, retry };
    if (error) return { fetchStatus: FetchStatus.Error, retry };
    return { fetchStatus: FetchStatus.Initial, retry };
  }
  const { address: witness, annualizedRate: apr } = best;
  const apyDecimal = Number(apr) / 100;
  return { fetchStatus: FetchStatus.Fetched, apr, witness, apyDecimal, apyPercent: formatPercent(apr), retry };
}

async function fetchBestWitness(): Promise<TronWitness> {
  const service = new TronStakingApiService({ url: buildSettings.stakingUrl });
  const { witnesses } = await service.getWitnesses(ChainId.TRON_MAINNET, TronWitnessType.SUPER_REPRESENTATIVE);
  const [best] = [...witnesses].sort((one, other) => Number(other.annualizedRate) - Number(one.annualizedRate));
  if (!best) throw new Error('There is nobody to vote for');
  return best;
}
