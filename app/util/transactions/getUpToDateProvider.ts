import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** A chain's provider, having seen the newest block: it reads at the last one seen, which may be older than a contract. */
export async function getUpToDateProvider(chainId: Hex) {
  const { NetworkController } = EngineHolder.context;
  const clientId = NetworkController.findNetworkClientIdByChainId(chainId);
  const { blockTracker, provider } = NetworkController.getNetworkClientById(clientId);
  await blockTracker.checkForLatestBlock();
  return provider;
}
