import { getHexEvmChainId } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { PopularList } from '~/util/networks';
import { addNetworkWithoutSwitching, trackPopularNetworkAdded } from './addNetwork';
import { toNetworkToApprove } from './NetworkToApprove';

/** Adds a chain if the wallet does not have it, without asking or switching. Rejects if no node is known for it. */
export async function addNetworkIfMissing(chainId: string): Promise<void> {
  const { NetworkController, NetworkEnablementController } = EngineHolder.context;
  const hexChainId = getHexEvmChainId(chainId);
  if (!hexChainId || NetworkController.getNetworkConfigurationByChainId(hexChainId)) return;
  const popular = PopularList.find((network) => network.chainId === hexChainId);
  if (!popular) throw new Error(`No network is known for chain '${chainId}'`);
  const network = toNetworkToApprove(popular);
  await NetworkEnablementController.keepSelectionWhile(() => addNetworkWithoutSwitching(network));
  trackPopularNetworkAdded(network);
}
