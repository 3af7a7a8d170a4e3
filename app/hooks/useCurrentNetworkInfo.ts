import { useMemo } from 'react';
import { useNetworkEnablement } from './useNetworkEnablement';

/**
 * The enabled networks in the selected network's namespace, such as all EVM networks, with their hex or CAIP-2 chain
 * ids.
 */
export function useCurrentNetworkInfo(): { enabledNetworks: { chainId: string }[] } {
  const { enabledNetworksForCurrentNamespace } = useNetworkEnablement();
  return useMemo(() => {
    const enabled = Object.entries(enabledNetworksForCurrentNamespace).filter(([, isEnabled]) => isEnabled);
    return { enabledNetworks: enabled.map(([chainId]) => ({ chainId })) };
  }, [enabledNetworksForCurrentNamespace]);
}
