import { mainNetworks } from '../../chain/networks';
import { type Backend, notFound, type Respond, type Surroundings } from '../backend';

/** The public registry of chains: GET /chains.json. Here it knows the ten main networks. */
export function createChainList({ worldUrl }: Surroundings) {
  const list =
    (chains: unknown): Respond =>
    ({ method, path }) =>
      method === 'GET' && path === '/chains.json' ? { body: chains } : notFound;
  const chains = mainNetworks.map(({ chainId, title, symbol, coinType }) => ({
    chainId,
    name: title,
    nativeCurrency: { name: symbol, symbol, decimals: 18 },
    rpc: [`${worldUrl}/chains/${chainId}`],
    slip44: coinType,
  }));
  return {
    scenarios: {
      normal: list(chains),
      empty: list([]),
      wrong: list(chains.map((chain) => ({ ...chain, chainId: String(chain.chainId), nativeCurrency: null }))),
    },
  } satisfies Backend;
}
