import type { Hex, NetworkConfiguration } from '@nembra/primitives';

/** Returns the network with this chain id. */
export function findExistingNetwork(
  chainId: Hex,
  networkConfigurations: Readonly<Record<string, NetworkConfiguration>>,
): NetworkConfiguration | undefined {
  return Object.values(networkConfigurations).find((configuration) => configuration.chainId === chainId);
}
