import { useSelector } from 'react-redux';
import { getGasFeesSponsoredNetworkEnabled } from '~/selectors/featureFlagController/gasFeesSponsored';

export function useIsNetworkGasSponsored(chainId: string | undefined): boolean {
  const isSponsored = useSelector(getGasFeesSponsoredNetworkEnabled);
  return chainId ? isSponsored(chainId) : false;
}
