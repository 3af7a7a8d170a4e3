import type { Hex, NetworkConfiguration } from '@nembra/primitives';

/** Of these networks the one on this chain. */
export function findExistingNetwork(
  chainId: Hex,
  networkConfigurations: Readonly<Record<string, NetworkConfiguration>>,
): NetworkConfiguration | undefined {
  return Object.values(networkConfigurations).find((configuration) => configuration.chainId === chainId);
}
