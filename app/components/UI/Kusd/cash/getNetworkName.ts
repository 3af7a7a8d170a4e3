/*
 * Resolves a chain id to a name, trying the wallet's current network state, then the built-in
 * list, then the id itself.
 */
import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { NetworkList } from '~/util/networks';

export const findBuiltInNetwork = (chainId: string) =>
  Object.values(NetworkList).find((network) => network.chainId === chainId);

/** Display name of a network, for code outside React components. */
export function getNetworkName(chainId?: string): string {
  if (!chainId) return 'Unknown Network';
  const { networkConfigurationsByChainId } = EngineHolder.context.NetworkController.state;
  // A name in the network state wins here, whereas useNetworkName puts the built-in name first.
  return networkConfigurationsByChainId[chainId as Hex]?.name ?? findBuiltInNetwork(chainId)?.shortName ?? chainId;
}
