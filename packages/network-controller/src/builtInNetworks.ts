import { KNOWN_NETWORKS, type KnownNetwork, type NETWORKS } from '@nembra/primitives';

// Each table here is a column of `NETWORKS` in `@nembra/primitives`. Add a new network there.

type BuiltIn = Extract<(typeof NETWORKS)[keyof typeof NETWORKS], { builtIn: object }>['builtIn'];
type BuiltInNetwork = KnownNetwork & Required<Pick<KnownNetwork, 'builtIn' | 'coin' | 'explorerUrl'>>;

const networks = KNOWN_NETWORKS.filter((network): network is BuiltInNetwork => network.builtIn !== undefined);

/** The names are also the ids of the network clients and the node provider's network names. */
export const BuiltInNetworkName = Object.fromEntries(networks.map(({ builtIn }) => [builtIn.key, builtIn.client])) as {
  readonly [Network in BuiltIn as Network['key']]: Network['client'];
};
export type BuiltInNetworkName = BuiltIn['client'];

export const ChainId = column(({ chainId }) => chainId);
export const NetworkNickname = column(({ name }) => name);
export const NetworksTicker = column(({ coin }) => coin.symbol);
export const BlockExplorerUrl = column(({ explorerUrl }) => explorerUrl);

export const BUILT_IN_NETWORKS = column(({ chainId, coin, explorerUrl }) => ({
  chainId,
  ticker: coin.symbol,
  rpcPrefs: { blockExplorerUrl: explorerUrl },
}));

/** The network types: the built-in names, and `rpc` for every network that a user adds. */
export const NetworkType = { ...column(({ builtIn }) => builtIn.client), rpc: 'rpc' } as const;
export type NetworkType = BuiltInNetworkName | 'rpc';

/** The node provider's networks in a new wallet, in list order. */
export const DEFAULT_NODARA_NETWORKS = listNames(({ builtIn }) => !builtIn.hasOwnNode && !builtIn.isOptional);

/** The networks with their own nodes in a new wallet. */
export const DEFAULT_CUSTOM_NETWORKS = listNames(({ builtIn }) => !!builtIn.hasOwnNode && !builtIn.isOptional);

export const POPULAR_NETWORK_NAMES = listNames(({ builtIn }) => !!builtIn.isPopular);

/** Whether the node provider has a network with this name. */
export function isNodaraNetworkType(type: string): type is BuiltInNetworkName {
  return networks.some(({ builtIn }) => builtIn.client === type && !builtIn.hasOwnNode);
}

function column<Value>(select: (network: BuiltInNetwork) => Value) {
  return Object.fromEntries(networks.map((network) => [network.builtIn.client, select(network)])) as Record<
    BuiltInNetworkName,
    Value
  >;
}

function listNames(isListed: (network: BuiltInNetwork) => boolean): readonly BuiltInNetworkName[] {
  return networks.filter(isListed).map(({ builtIn }) => builtIn.client as BuiltInNetworkName);
}
