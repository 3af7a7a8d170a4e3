import { useMemo } from 'react';
import { useNetworkEnablement } from './useNetworkEnablement';

/** The enabled networks of the selected network's kind, by hex or CAIP-2 chain id. */
export function useCurrentNetworkInfo(): { enabledNetworks: { chainId: string }[] } {
  const { enabledNetworksForCurrentNamespace } = useNetworkEnablement();
  return useMemo(() => {
    const enabled = Object.entries(enabledNetworksForCurrentNamespace).filter(([, isEnabled]) => isEnabled);
    return { enabledNetworks: enabled.map(([chainId]) => ({ chainId })) };
  }, [enabledNetworksForCurrentNamespace]);
}
