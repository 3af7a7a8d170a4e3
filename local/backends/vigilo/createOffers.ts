/*
 * Builds the starting offers from the list of networks: relaying on chains 1 and 143, bundles and
 * smart transactions on chain 56. The map can be changed afterwards.
 */
import type { VigiloNetwork } from '@nembra/vigilo-api-service';
import { networks } from '../../chain/networks';

/** The services that the relay offers, by chain id. */
export function createOffers() {
  return new Map<number, VigiloNetwork>(
    networks.map(({ chainId, name }) => [
      chainId,
      {
        network: chainId === 1 ? 'ethereum-mainnet' : name,
        chainID: chainId,
        confirmations: true,
        relayTransactions: chainId === 1 || chainId === 143,
        smartTransactions: chainId === 56,
        sendBundle: chainId === 56,
      },
    ]),
  );
}
