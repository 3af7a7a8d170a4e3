import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** Selects a token's network, to which earn transactions are sent. Throws when the wallet does not have it. */
export async function selectNetworkOf(chainId: string): Promise<string> {
  const { MultichainNetworkController, NetworkController } = EngineHolder.context;
  const networkClientId = NetworkController.findNetworkClientIdByChainId(chainId as Hex);
  if (NetworkController.state.selectedNetworkClientId !== networkClientId) {
    await MultichainNetworkController.setActiveNetwork(networkClientId);
  }
  return networkClientId;
}
