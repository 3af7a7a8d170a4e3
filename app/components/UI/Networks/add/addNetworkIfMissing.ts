import { getHexEvmChainId } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { PopularList } from '~/util/networks';
import { addNetworkWithoutSwitching, trackPopularNetworkAdded } from './addNetwork';
import { toNetworkToApprove } from './NetworkToApprove';

/** Adds a chain if the wallet does not have it, without asking or switching. Rejects if no node is known for it. */
export async function addNetworkIfMissing(chainId: string): Promise<void> {
  const hexChainId = getHexEvmChainId(chainId);
  if (!hexChainId || EngineHolder.context.NetworkController.getNetworkConfigurationByChainId(hexChainId)) return;
  const popular = PopularList.find((network) => network.chainId === hexChainId);
  if (!popular) throw new Error(`No network is known for chain '${chainId}'`);
  const network = toNetworkToApprove(popular);
  await addNetworkWithoutSwitching(network);
  trackPopularNetworkAdded(network);
}
