import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** Makes a token's network the selected one, to which earning sends. Fails for a network that the wallet does not have. */
export async function selectNetworkOf(chainId: string): Promise<string> {
  const { MultichainNetworkController, NetworkController } = EngineHolder.context;
  const networkClientId = NetworkController.findNetworkClientIdByChainId(chainId as Hex);
  if (NetworkController.state.selectedNetworkClientId !== networkClientId) {
    await MultichainNetworkController.setActiveNetwork(networkClientId);
  }
  return networkClientId;
}
