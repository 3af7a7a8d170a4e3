import { useMemo } from 'react';
import { useNetworkEnablement } from './useNetworkEnablement';

/** The enabled networks, with their hex or CAIP-2 chain ids. */
export function useCurrentNetworkInfo(): { enabledNetworks: { chainId: string }[] } {
  const { enabledNetworksByNamespace } = useNetworkEnablement();
  return useMemo(() => {
    const networks = Object.values(enabledNetworksByNamespace).flatMap((namespace) => Object.entries(namespace));
    return { enabledNetworks: networks.flatMap(([chainId, isEnabled]) => (isEnabled ? { chainId } : [])) };
  }, [enabledNetworksByNamespace]);
}
