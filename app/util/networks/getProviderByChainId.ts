import type { Provider } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/**
 * The provider of a chain's current RPC endpoint. The user can change the endpoint, so do not keep it. Undefined for a
 * chain that is not among the user's networks.
 */
export function getProviderByChainId(chainId: Hex): Provider | undefined {
  const { NetworkController } = EngineHolder.context;
  const id = chainId.toLowerCase() as Hex;
  if (!NetworkController.state.networkConfigurationsByChainId[id]) return undefined;
  return NetworkController.getNetworkClientById(NetworkController.findNetworkClientIdByChainId(id)).provider;
}
