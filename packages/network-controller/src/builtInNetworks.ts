import { CHAIN_IDS, type Hex } from '@nembra/primitives';

/** The names are also the ids of the network clients, and those of the node provider. Stored: never change one. */
export const BuiltInNetworkName = {
  Mainnet: 'mainnet',
  TivraMainnet: 'tivra-mainnet',
  BaseMainnet: 'base-mainnet',
  ArbitrumOne: 'arbitrum-mainnet',
  BscMainnet: 'bsc-mainnet',
  OptimismMainnet: 'optimism-mainnet',
  PolygonMainnet: 'polygon-mainnet',
  SeiMainnet: 'sei-mainnet',
  MonadMainnet: 'monad-mainnet',
  AvalancheMainnet: 'avalanche-mainnet',
  Sepolia: 'sepolia',
  TivraSepolia: 'tivra-sepolia',
  MegaETHTestnet: 'megaeth-testnet',
  MonadTestnet: 'monad-testnet',
} as const;
export type BuiltInNetworkName = (typeof BuiltInNetworkName)[keyof typeof BuiltInNetworkName];

type BuiltInNetwork = {
  chainId: Hex;
  nickname: string;
  ticker: string;
  blockExplorerUrl: string;
  /** Whose node serves it: the node provider's or one with an address of its own. */
  servedBy: 'nodara' | 'custom';
  /** Configured in a new wallet. */
  isDefault: boolean;
  /** Offered to everybody, and shown together as "popular networks". */
  isPopular: boolean;
};

const popular = { servedBy: 'nodara', isDefault: true, isPopular: true } as const;
const test = { servedBy: 'nodara', isDefault: true, isPopular: false } as const;

/** Every network that the wallet knows by itself. The order is that of lists. */
const networks: Record<BuiltInNetworkName, BuiltInNetwork> = {
  mainnet: {
    ...popular,
    chainId: CHAIN_IDS.MAINNET,
    nickname: 'Ethereum',
    ticker: 'ETH',
    blockExplorerUrl: 'https://etherscan.io',
  },
  'tivra-mainnet': {
    ...popular,
    chainId: CHAIN_IDS.TIVRA_MAINNET,
    nickname: 'Tivra',
    ticker: 'ETH',
    blockExplorerUrl: 'https://tivrascan.example',
  },
  'base-mainnet': {
    ...popular,
    chainId: CHAIN_IDS.BASE,
    nickname: 'Base',
    ticker: 'ETH',
    blockExplorerUrl: 'https://basescan.org',
  },
  'arbitrum-mainnet': {
    ...popular,
    chainId: CHAIN_IDS.ARBITRUM,
    nickname: 'Arbitrum',
    ticker: 'ETH',
    blockExplorerUrl: 'https://arbiscan.io',
  },
  'bsc-mainnet': {
    ...popular,
    chainId: CHAIN_IDS.BSC,
    nickname: 'BNB Chain',
    ticker: 'BNB',
    blockExplorerUrl: 'https://bscscan.com',
  },
  'optimism-mainnet': {
    ...popular,
    chainId: CHAIN_IDS.OPTIMISM,
    nickname: 'OP Mainnet',
    ticker: 'ETH',
    blockExplorerUrl: 'https://optimistic.etherscan.io',
  },
  'polygon-mainnet': {
    ...popular,
    chainId: CHAIN_IDS.POLYGON,
    nickname: 'Polygon',
    ticker: 'POL',
    blockExplorerUrl: 'https://polygonscan.com',
  },
  'sei-mainnet': {
    ...popular,
    chainId: CHAIN_IDS.SEI,
    nickname: 'Sei',
    ticker: 'SEI',
    blockExplorerUrl: 'https://seitrace.com',
  },
  'monad-mainnet': {
    ...popular,
    chainId: CHAIN_IDS.MONAD,
    nickname: 'Monad',
    ticker: 'MON',
    blockExplorerUrl: 'https://monadscan.com',
  },
  'avalanche-mainnet': {
    ...popular,
    isDefault: false,
    chainId: CHAIN_IDS.AVAXCCHAIN,
    nickname: 'Avalanche',
    ticker: 'AVAX',
    blockExplorerUrl: 'https://snowtrace.io',
  },
  sepolia: {
    ...test,
    chainId: CHAIN_IDS.SEPOLIA,
    nickname: 'Sepolia',
    ticker: 'SepoliaETH',
    blockExplorerUrl: 'https://sepolia.etherscan.io',
  },
  'tivra-sepolia': {
    ...test,
    chainId: CHAIN_IDS.TIVRA_SEPOLIA,
    nickname: 'Tivra Sepolia',
    ticker: 'TivraETH',
    blockExplorerUrl: 'https://sepolia.tivrascan.example',
  },
  'megaeth-testnet': {
    ...test,
    servedBy: 'custom',
    chainId: CHAIN_IDS.MEGAETH_TESTNET,
    nickname: 'MegaETH Testnet',
    ticker: 'MegaETH',
    blockExplorerUrl: 'https://megaexplorer.xyz',
  },
  'monad-testnet': {
    ...test,
    servedBy: 'custom',
    chainId: CHAIN_IDS.MONAD_TESTNET,
    nickname: 'Monad Testnet',
    ticker: 'MON',
    blockExplorerUrl: 'https://testnet.monadscan.com',
  },
};

const names = Object.keys(networks) as BuiltInNetworkName[];

export const ChainId = column(({ chainId }) => chainId);
export const NetworkNickname = column(({ nickname }) => nickname);
export const NetworksTicker = column(({ ticker }) => ticker);
export const BlockExplorerUrl = column(({ blockExplorerUrl }) => blockExplorerUrl);

export const BUILT_IN_NETWORKS = column(({ chainId, ticker, blockExplorerUrl }) => ({
  chainId,
  ticker,
  rpcPrefs: { blockExplorerUrl },
}));

/** The network types: the built-in names, and `rpc` for every network that a user adds. */
export const NetworkType = { ...column((_, name) => name), rpc: 'rpc' } as const;
export type NetworkType = BuiltInNetworkName | 'rpc';

/** The node provider's networks that a new wallet has, in the order of lists. */
export const DEFAULT_NODARA_NETWORKS: readonly BuiltInNetworkName[] = names.filter(
  (name) => networks[name].servedBy === 'nodara' && networks[name].isDefault,
);

/** The networks with nodes of their own that a new wallet has. */
export const DEFAULT_CUSTOM_NETWORKS: readonly BuiltInNetworkName[] = names.filter(
  (name) => networks[name].servedBy === 'custom' && networks[name].isDefault,
);

/** The popular networks, in the order of lists. */
export const POPULAR_NETWORK_NAMES: readonly BuiltInNetworkName[] = names.filter((name) => networks[name].isPopular);

/** Tells whether the node provider has a network of this name. */
export function isNodaraNetworkType(type: string): type is BuiltInNetworkName {
  return Object.hasOwn(networks, type) && networks[type as BuiltInNetworkName].servedBy === 'nodara';
}

function column<Value>(select: (network: BuiltInNetwork, name: BuiltInNetworkName) => Value) {
  return Object.fromEntries(names.map((name) => [name, select(networks[name], name)])) as Record<
    BuiltInNetworkName,
    Value
  >;
}
