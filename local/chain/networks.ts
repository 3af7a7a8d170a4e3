import type { BuiltInNetworkName } from '@nembra/network-controller';
import { isTestNetwork, KNOWN_NETWORKS } from '@nembra/primitives';

export type NetworkName = BuiltInNetworkName;

/** Names in the public registry of chains that don't follow from the wallet's own. */
const TITLES: Readonly<Record<string, string>> = {
  'arbitrum-mainnet': 'Arbitrum One',
  'bsc-mainnet': 'BNB Smart Chain Mainnet',
};

/** The EVM networks that the wallet knows, by the node provider's names. */
export const networks = KNOWN_NETWORKS.flatMap((network) => {
  const { chainId, name, marketName = name, coin, builtIn, registry } = network;
  if (!builtIn || !coin) return [];
  const title = registry?.name ?? (isTestNetwork(network) ? name : `${marketName} Mainnet`);
  return {
    chainId: Number(chainId),
    name: builtIn.client as NetworkName,
    title: TITLES[builtIn.client] ?? title,
    symbol: coin.symbol,
    coinType: coin.coinType ?? 60,
  };
});

export const MAIN_CHAIN_ID = 1;

/** The networks whose coins have a value. */
export const mainNetworks = networks.filter(({ coinType }) => coinType !== 1);

/** Converts a network's name or a decimal chain id. Every chain id has a local chain, also unlisted ones. */
export function toChainId(network: string): number | undefined {
  const known = networks.find(({ name }) => name === network);
  if (known) return known.chainId;
  return /^[1-9]\d{0,15}$/.test(network) ? Number(network) : undefined;
}
