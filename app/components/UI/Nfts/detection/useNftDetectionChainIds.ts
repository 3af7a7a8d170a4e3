import type { Hex } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useCurrentNetworkInfo } from '~/hooks/useCurrentNetworkInfo';
import { selectChainId } from '~/selectors/networkController';
import { getMaybeHexChainId } from '~/util/assets';

/** The enabled networks, or the selected one when there are none. */
export function useNftDetectionChainIds(): Hex[] {
  const { enabledNetworks } = useCurrentNetworkInfo();
  const selected = useSelector(selectChainId);
  return useMemo(() => {
    const chainIds = enabledNetworks.length > 0 ? enabledNetworks.map(({ chainId }) => chainId) : [selected];
    return chainIds.flatMap((chainId) => getMaybeHexChainId(chainId) ?? []);
  }, [enabledNetworks, selected]);
}
