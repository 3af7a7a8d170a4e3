import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/**
 * A chain's provider, after fetching the latest block. Reads use the last known block, in which a new contract may not
 * exist yet.
 */
export async function getUpToDateProvider(chainId: Hex) {
  const { NetworkController } = EngineHolder.context;
  const clientId = NetworkController.findNetworkClientIdByChainId(chainId);
  const { blockTracker, provider } = NetworkController.getNetworkClientById(clientId);
  await blockTracker.checkForLatestBlock();
  return provider;
}
