import { useSelector } from 'react-redux';
import { getGasFeesSponsoredNetworkEnabled } from '~/selectors/featureFlagController/gasFeesSponsored';

/** Whether somebody else pays the network fees of this chain. */
export function useIsNetworkGasSponsored(chainId: string | undefined): boolean {
  const isSponsored = useSelector(getGasFeesSponsoredNetworkEnabled);
  return chainId ? isSponsored(chainId) : false;
}
