import { BuiltInNetworkName, ChainId } from '@nembra/network-controller';
import { CHAIN_IDS, type Hex, isTestNetwork, KNOWN_NETWORKS } from '@nembra/primitives';
import { buildSettings } from '~/platform/build-settings';

/** The project's key at the node provider. Never store it: stored URLs contain a placeholder instead. */
export const NODARA_PROJECT_ID = buildSettings.nodeKey;

// The network types, which are also the ids of their clients. `RPC` is the type of all networks that the user has
// added.
export const MAINNET = BuiltInNetworkName.Mainnet;
export const SEPOLIA = BuiltInNetworkName.Sepolia;
export const TIVRA_MAINNET = BuiltInNetworkName.TivraMainnet;
export const TIVRA_SEPOLIA = BuiltInNetworkName.TivraSepolia;
export const BASE_MAINNET = BuiltInNetworkName.BaseMainnet;
export const BSC_MAINNET = BuiltInNetworkName.BscMainnet;
export const RPC = 'rpc';
// Older versions have stored these. The networks no longer exist.
export const GOERLI = 'goerli';
export const TIVRA_GOERLI = 'tivra-goerli';

/** An alias of the table of hex chain ids. */
export const NETWORKS_CHAIN_ID = CHAIN_IDS;

/** Decimal chain ids by network type, as older versions stored them. */
export const NetworksChainId: Readonly<Record<string, string>> = {
  ...Object.fromEntries(Object.entries(ChainId).map(([name, chainId]) => [name, BigInt(chainId).toString()])),
  [GOERLI]: '5',
  [TIVRA_GOERLI]: '59140',
};

/** The test networks that have a picture. */
export const TEST_NETWORK_IDS: readonly Hex[] = KNOWN_NETWORKS.filter(
  (network) => isTestNetwork(network) && network.picture,
).map(({ chainId }) => chainId);

export const NODARA_TESTNET_CHAIN_IDS = {
  SEPOLIA: CHAIN_IDS.SEPOLIA,
  TIVRA_SEPOLIA: CHAIN_IDS.TIVRA_SEPOLIA,
  HOODI: CHAIN_IDS.HOODI,
} as const;

export const DEPRECATED_NETWORKS: readonly Hex[] = [CHAIN_IDS.GOERLI, CHAIN_IDS.TIVRA_GOERLI, CHAIN_IDS.MUMBAI];

/** RPC URLs of the built-in networks that the node provider does not support. */
export const BUILT_IN_CUSTOM_NETWORKS_RPC = {
  MEGAETH_TESTNET: buildSettings.megaethTestnetUrl,
  MONAD_TESTNET: buildSettings.monadTestnetUrl,
} as const;

export const IPFS_DEFAULT_GATEWAY_URL = buildSettings.ipfsGatewayUrl;

/** The gateways that the user can choose from. The settings store the key. */
export const IPFS_GATEWAYS: readonly { key: number; value: string }[] = [
  { key: 0, value: IPFS_DEFAULT_GATEWAY_URL },
  { key: 1, value: 'https://ipfs.io/ipfs/' },
  { key: 24, value: 'https://gateway.pinata.cloud/ipfs/' },
  { key: 30, value: 'https://w3s.link/ipfs/' },
];

/** Public gateways that no longer exist. A stored choice of one of them is replaced by the default. */
export const RETIRED_IPFS_GATEWAYS: readonly string[] = [
  'https://gateway.ipfs.io/ipfs/',
  'https://cf-ipfs.com/ipfs/',
  'https://ipfs.eternum.io/ipfs/',
  'https://ipfs.fleek.co/ipfs/',
];
/** This gateway was retired later, and has its own replacement. */
export const FORMER_IPFS_GATEWAY = 'https://cloudflare-ipfs.com/ipfs/';
export const IPFS_GATEWAY_IN_ITS_PLACE = 'https://dweb.link/ipfs/';
