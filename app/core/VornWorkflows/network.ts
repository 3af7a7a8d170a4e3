/*
 * Looks up the wallet's own network client for a chain id, and returns its provider, alone or with
 * the client id.
 */
import type { Provider } from '@nembra/network-controller';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';

/** Fails while the wallet does not have the VORN chain. */
export function getVornProvider({ chainHex }: Pick<VornPublicConfig, 'chainHex'>): Provider {
  return getVornNetworkClient({ chainHex }).provider;
}

export function getVornNetworkClient({ chainHex }: Pick<VornPublicConfig, 'chainHex'>) {
  const { NetworkController } = EngineHolder.context;
  // Searched at each call and not kept, so a later change of the wallet's networks is seen.
  const networkClientId = NetworkController.findNetworkClientIdByChainId(chainHex);
  return { networkClientId, provider: NetworkController.getNetworkClientById(networkClientId).provider };
}
