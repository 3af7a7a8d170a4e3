import type { NetworkClientId } from '@nembra/network-controller';
import { type CaipChainId, getHexEvmChainId } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { PopularList } from '~/util/networks';
import { addPopularNetwork } from './addPopularNetwork';

/**
 * Returns the network client for a chain. A well-known network that the wallet lacks is added; the selected network
 * does not change.
 */
export async function ensureNetworkExists(caipChainId: CaipChainId): Promise<NetworkClientId> {
  const { NetworkController, NetworkEnablementController } = EngineHolder.context;
  const chainId = getHexEvmChainId(caipChainId);
  if (!chainId) throw new Error(`The wallet cannot reach ${caipChainId}`);
  if (!NetworkController.getNetworkConfigurationByChainId(chainId)) {
    const network = PopularList.find((one) => one.chainId === chainId);
    if (!network) throw new Error(`The wallet does not know the network ${caipChainId}`);
    await NetworkEnablementController.keepSelectionWhile(() => addPopularNetwork(network, false));
  }
  return NetworkController.findNetworkClientIdByChainId(chainId);
}
