import type { BuiltInNetworkName } from '@nembra/network-controller';
import { isTestNetwork, KNOWN_NETWORKS } from '@nembra/primitives';

export type NetworkName = BuiltInNetworkName;

/** What the public registry of chains calls those that it does not call after the wallet's own names. */
const TITLES: Readonly<Record<string, string>> = {
  'arbitrum-mainnet': 'Arbitrum One',
  'bsc-mainnet': 'BNB Smart Chain Mainnet',
};

/** The Ethereum-type networks that the wallet knows, under the names that the node provider gives them. */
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

/** Those whose coins are worth something. */
export const mainNetworks = networks.filter(({ coinType }) => coinType !== 1);

/** Reads a network's name or a decimal chain id; any chain id has a chain here, also one that no list names. */
export function toChainId(network: string): number | undefined {
  const known = networks.find(({ name }) => name === network);
  if (known) return known.chainId;
  return /^[1-9]\d{0,15}$/.test(network) ? Number(network) : undefined;
}
