/*
 * Serves a catalogue built once from the local chains, with an empty and a malformed variant
 * sharing the same route check.
 */
import { mainNetworks, networks } from '../../chain/networks';
import { type Backend, notFound, type Respond } from '../backend';

const FEATURED = [1, 59144, 8453, 42161, 56, 10, 137];

const answer =
  (list: unknown): Respond =>
  ({ method, path }) =>
    method === 'GET' && path === '/networks' ? { body: { data: { networks: list } } } : notFound;

/** The catalogue of networks: GET /networks. */
export function createConfigRegistry() {
  // A chain counts as a testnet when its id is not among the main networks. Chain 1 becomes
  // `eip155:1`, both featured and default.
  const catalogue = networks.map(({ chainId }) => ({
    chainId: `eip155:${chainId}`,
    config: {
      isFeatured: FEATURED.includes(chainId),
      isTestnet: !mainNetworks.some((network) => network.chainId === chainId),
      isActive: true,
      isDeprecated: false,
      isDefault: chainId === 1,
    },
  }));
  return {
    scenarios: { normal: answer(catalogue), empty: answer([]), wrong: answer({ 'eip155:1': true }) },
  } satisfies Backend;
}
