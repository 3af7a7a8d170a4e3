import type { Provider } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** The node that the wallet uses for a chain now, selected or not: ask again for later work. Nothing without a network. */
export function getProviderByChainId(chainId: Hex): Provider | undefined {
  const { NetworkController } = EngineHolder.context;
  const id = chainId.toLowerCase() as Hex;
  if (!NetworkController.state.networkConfigurationsByChainId[id]) return undefined;
  return NetworkController.getNetworkClientById(NetworkController.findNetworkClientIdByChainId(id)).provider;
}
