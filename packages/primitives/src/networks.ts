import type { Hex } from './hex';

/**
 * An EVM network that the wallet knows. All tables of networks are built from these records: `docs/adding.md` lists
 * what else a new network needs.
 */
export type KnownNetwork = {
  chainId: Hex;
  name: string;
  /** A shorter name for small spaces, if it differs. */
  shortName?: string;
  /** The name in lists of tokens and trades, if it differs. */
  marketName?: string;
  /** The native coin. */
  coin?: Coin;
  /** The token contract of the wrapped native coin. */
  wrappedCoin?: Hex;
  explorerUrl?: string;
  /** The file in `app/images`, without ".png". Similar test networks share one. */
  picture?: string;
  /** The colour of the picture, which `tools/draw-network-marks.ts` draws. */
  color?: string;
  /** Set when the wallet has an endpoint for the network. */
  builtIn?: BuiltIn;
  /**
   * The network's position in the lists with their own order, counted from 1. A list without a position leaves the
   * network out.
   */
  places?: { swaps?: number; trending?: number; defi?: number };
  /** The network in the public registry of chains: the short name of EIP-3770, and the name if it differs. */
  registry?: { shortName: string; name?: string };
  /** The last part of the URL of the product's page about the network. */
  hubPage?: string;
};

type Coin = {
  symbol: string;
  name?: string;
  /** The coin's number in SLIP-44, which all test coins share. Without it the coin has no asset id. */
  coinType?: number;
};

type BuiltIn = {
  /** The client's key in `BuiltInNetworkName`. */
  key: string;
  /**
   * The id of the network's client, and its name at the node provider. It is stored on users' phones: never change
   * one.
   */
  client: string;
  /** Shown with the other popular networks as one option. */
  isPopular?: true;
  /** A new wallet does not include the network: the user adds it. */
  isOptional?: true;
  /** The node provider does not serve the network: the URL of its node is a build setting. */
  hasOwnNode?: true;
};

const TEST_COIN_TYPE = 1;
const ETHER = { symbol: 'ETH', name: 'Ethereum', coinType: 60 } as const;
const testCoin = (symbol: string): Coin => ({ symbol, name: symbol, coinType: TEST_COIN_TYPE });

/** The built-in networks come first, in the order in which the wallet lists them. */
export const NETWORKS = {
  MAINNET: {
    chainId: '0x1',
    name: 'Ethereum',
    coin: ETHER,
    wrappedCoin: '0xc02aaa39b223fe8d0a0e5c4f27ead9083c756cc2',
    explorerUrl: 'https://etherscan.io',
    picture: 'ethereum',
    color: '#4a5fc1',
    builtIn: { key: 'Mainnet', client: 'mainnet', isPopular: true },
    places: { swaps: 1, trending: 1, defi: 1 },
    registry: { shortName: 'eth' },
  },
  TIVRA_MAINNET: {
    chainId: '0xe708',
    name: 'Tivra',
    coin: ETHER,
    wrappedCoin: '0xe5D7C2a44FfDDf6b295A15c148167daaAf5Cf34f',
    explorerUrl: 'https://tivrascan.example',
    picture: 'tivra',
    color: '#16212b',
    builtIn: { key: 'TivraMainnet', client: 'tivra-mainnet', isPopular: true },
    places: { swaps: 5, trending: 2, defi: 6 },
    hubPage: 'tivra',
  },
  BASE: {
    chainId: '0x2105',
    name: 'Base',
    coin: ETHER,
    wrappedCoin: '0x4200000000000000000000000000000000000006',
    explorerUrl: 'https://basescan.org',
    picture: 'base',
    color: '#1c4fe0',
    builtIn: { key: 'BaseMainnet', client: 'base-mainnet', isPopular: true },
    places: { swaps: 3, trending: 3, defi: 7 },
    registry: { shortName: 'base' },
  },
  ARBITRUM: {
    chainId: '0xa4b1',
    name: 'Arbitrum',
    coin: ETHER,
    wrappedCoin: '0x82af49447d8a07e3bd95bd0d56f35241523fbab1',
    explorerUrl: 'https://arbiscan.io',
    picture: 'arbitrum',
    color: '#23688f',
    builtIn: { key: 'ArbitrumOne', client: 'arbitrum-mainnet', isPopular: true },
    places: { swaps: 4, trending: 4, defi: 9 },
    registry: { shortName: 'arb1' },
  },
  BSC: {
    chainId: '0x38',
    name: 'BNB Chain',
    shortName: 'BNB',
    coin: { symbol: 'BNB', name: 'BNB', coinType: 714 },
    wrappedCoin: '0xbb4cdb9cbd36b01bd1cbaebf2de08d9173bc095c',
    explorerUrl: 'https://bscscan.com',
    picture: 'bnb',
    color: '#a87400',
    builtIn: { key: 'BscMainnet', client: 'bsc-mainnet', isPopular: true },
    places: { swaps: 2, trending: 5, defi: 3 },
    registry: { shortName: 'bnb' },
  },
  OPTIMISM: {
    chainId: '0xa',
    name: 'OP Mainnet',
    shortName: 'OP',
    marketName: 'Optimism',
    coin: ETHER,
    wrappedCoin: '0x4200000000000000000000000000000000000006',
    explorerUrl: 'https://optimistic.etherscan.io',
    picture: 'optimism',
    color: '#d32f3a',
    builtIn: { key: 'OptimismMainnet', client: 'optimism-mainnet', isPopular: true },
    places: { swaps: 7, trending: 6, defi: 8 },
    registry: { shortName: 'oeth' },
  },
  POLYGON: {
    chainId: '0x89',
    name: 'Polygon',
    coin: { symbol: 'POL', name: 'Polygon', coinType: 966 },
    wrappedCoin: '0x0d500b1d8e8ef31e21c99d1db9a6444d3adf1270',
    explorerUrl: 'https://polygonscan.com',
    picture: 'polygon',
    color: '#7140d6',
    builtIn: { key: 'PolygonMainnet', client: 'polygon-mainnet', isPopular: true },
    places: { swaps: 6, trending: 7, defi: 2 },
    registry: { shortName: 'pol' },
  },
  SEI: {
    chainId: '0x531',
    name: 'Sei',
    coin: { symbol: 'SEI', name: 'Sei', coinType: 19000118 },
    wrappedCoin: '0xe30fedd158a2e3b13e9badaeabafc5516e95e8c7',
    explorerUrl: 'https://seitrace.com',
    picture: 'sei',
    color: '#9a1c3c',
    builtIn: { key: 'SeiMainnet', client: 'sei-mainnet', isPopular: true },
    places: { swaps: 9, trending: 9, defi: 4 },
    registry: { shortName: 'sei' },
    hubPage: 'sei',
  },
  MONAD: {
    chainId: '0x8f',
    name: 'Monad',
    coin: { symbol: 'MON', name: 'Monad', coinType: 268435779 },
    wrappedCoin: '0x3bd359c1119da7da1d913d1c4d2b7c461115433a',
    explorerUrl: 'https://monadscan.com',
    picture: 'monad',
    color: '#5c4bb8',
    builtIn: { key: 'MonadMainnet', client: 'monad-mainnet', isPopular: true },
    places: { swaps: 10, trending: 10, defi: 10 },
    hubPage: 'monad',
  },
  AVAXCCHAIN: {
    chainId: '0xa86a',
    name: 'Avalanche',
    coin: { symbol: 'AVAX', name: 'Avalanche', coinType: 9005 },
    wrappedCoin: '0xb31f66aa3c1e785363f0875a1b74e27b85fd66c7',
    explorerUrl: 'https://snowtrace.io',
    picture: 'avalanche',
    color: '#c93636',
    builtIn: { key: 'AvalancheMainnet', client: 'avalanche-mainnet', isPopular: true, isOptional: true },
    places: { swaps: 8, trending: 8, defi: 5 },
    registry: { shortName: 'avax', name: 'Avalanche C-Chain' },
  },
  SEPOLIA: {
    chainId: '0xaa36a7',
    name: 'Sepolia',
    coin: testCoin('SepoliaETH'),
    explorerUrl: 'https://sepolia.etherscan.io',
    picture: 'sepolia',
    color: '#4a5fc1',
    builtIn: { key: 'Sepolia', client: 'sepolia' },
    registry: { shortName: 'sep' },
  },
  TIVRA_SEPOLIA: {
    chainId: '0xe705',
    name: 'Tivra Sepolia',
    coin: testCoin('TivraETH'),
    explorerUrl: 'https://sepolia.tivrascan.example',
    picture: 'tivra-testnet',
    color: '#16212b',
    builtIn: { key: 'TivraSepolia', client: 'tivra-sepolia' },
  },
  MEGAETH_TESTNET: {
    chainId: '0x18c6',
    name: 'MegaETH Testnet',
    coin: testCoin('MegaETH'),
    explorerUrl: 'https://megaexplorer.xyz',
    picture: 'megaeth-testnet',
    color: '#3d3a3a',
    builtIn: { key: 'MegaETHTestnet', client: 'megaeth-testnet', hasOwnNode: true },
  },
  MONAD_TESTNET: {
    chainId: '0x279f',
    name: 'Monad Testnet',
    coin: testCoin('MON'),
    explorerUrl: 'https://testnet.monadscan.com',
    picture: 'monad-testnet',
    color: '#5c4bb8',
    builtIn: { key: 'MonadTestnet', client: 'monad-testnet', hasOwnNode: true },
  },

  // The wallet does not offer these networks, but recognises them when the user adds one.
  CELO: {
    chainId: '0xa4ec',
    name: 'Celo',
    coin: { symbol: 'CELO', name: 'Celo', coinType: 52752 },
    picture: 'celo',
    color: '#6a6a12',
    registry: { shortName: 'celo' },
  },
  FANTOM: {
    chainId: '0xfa',
    name: 'Fantom',
    coin: { symbol: 'FTM', name: 'Fantom', coinType: 1007 },
    picture: 'fantom',
    color: '#1a62c4',
  },
  GNOSIS: {
    chainId: '0x64',
    name: 'Gnosis',
    coin: { symbol: 'XDAI', name: 'xDai', coinType: 700 },
    picture: 'gnosis',
    color: '#2f6b4f',
    registry: { shortName: 'gno' },
  },
  HYPER_EVM: {
    chainId: '0x3e7',
    name: 'HyperEVM',
    coin: { symbol: 'HYPE', name: 'Hyperliquid', coinType: 2457 },
    wrappedCoin: '0x5555555555555555555555555555555555555555',
    picture: 'hyperevm',
    color: '#0d6b5c',
  },
  MANTLE: { chainId: '0x1388', name: 'Mantle', coin: { symbol: 'MNT' }, picture: 'mantle', color: '#2f5d5d' },
  MEGAETH_MAINNET: {
    chainId: '0x10e6',
    name: 'MegaETH',
    coin: ETHER,
    wrappedCoin: '0x4200000000000000000000000000000000000006',
    picture: 'megaeth',
    color: '#3d3a3a',
  },
  ROBINHOOD: {
    chainId: '0x1237',
    name: 'Robinhood Chain',
    coin: ETHER,
    picture: 'robinhood',
    color: '#3d7a1f',
    places: { trending: 11 },
  },
  SCROLL: {
    chainId: '0x82750',
    name: 'Scroll',
    coin: ETHER,
    picture: 'scroll',
    color: '#9b6a3c',
    registry: { shortName: 'scr' },
  },
  ZKSYNC_ERA: {
    chainId: '0x144',
    name: 'zkSync Era',
    coin: ETHER,
    wrappedCoin: '0x5AEa5775959fBC2557Cc8789bC1bf90A239D9a91',
    picture: 'zksync',
    color: '#3b4a8f',
    registry: { shortName: 'zksync' },
  },
  TIVRA_GOERLI: {
    chainId: '0xe704',
    name: 'Tivra Goerli',
    coin: testCoin('TivraETH'),
    picture: 'tivra-testnet',
    color: '#16212b',
  },
  MEGAETH_TESTNET_V2: {
    chainId: '0x18c7',
    name: 'MegaETH Testnet',
    coin: testCoin('MegaETH'),
    picture: 'megaeth-testnet',
    color: '#3d3a3a',
  },

  // For these networks the wallet knows only the coin.
  BASE_SEPOLIA: { chainId: '0x14a34', name: 'Base Sepolia', coin: testCoin('ETH') },
  BSC_TESTNET: { chainId: '0x61', name: 'BNB Chain Testnet', coin: testCoin('tBNB') },
  GOERLI: {
    chainId: '0x5',
    name: 'Goerli',
    coin: testCoin('GoerliETH'),
    wrappedCoin: '0xB4FBF271143F4FBf7B91A5ded31805e42b2208d6',
  },
  HOODI: { chainId: '0x88bb0', name: 'Hoodi', coin: testCoin('ETH') },
  MANTLE_SEPOLIA: { chainId: '0x138b', name: 'Mantle Sepolia', coin: testCoin('MNT') },
  MUMBAI: { chainId: '0x13881', name: 'Mumbai', coin: testCoin('MATIC') },
  OPTIMISM_SEPOLIA: { chainId: '0xaa37dc', name: 'OP Sepolia', coin: testCoin('ETH') },
  POLYGON_AMOY: { chainId: '0x13882', name: 'Polygon Amoy', coin: testCoin('POL') },
  SCROLL_SEPOLIA: { chainId: '0x8274f', name: 'Scroll Sepolia', coin: testCoin('ETH') },

  /** The usual chain id of a local development chain. */
  LOCALHOST: {
    chainId: '0x539',
    name: 'Localhost',
    wrappedCoin: '0xc02aaa39b223fe8d0a0e5c4f27ead9083c756cc2',
  },
} as const satisfies Record<string, KnownNetwork>;

type Networks = typeof NETWORKS;

/** The pictures that `app/images/networks.ts` must contain. */
export type NetworkPicture = Extract<Networks[keyof Networks], { picture: string }>['picture'];

export const KNOWN_NETWORKS: readonly KnownNetwork[] = Object.values(NETWORKS);

/** The hex chain ids, by the keys of the records. */
export const CHAIN_IDS = Object.fromEntries(Object.entries(NETWORKS).map(([key, { chainId }]) => [key, chainId])) as {
  readonly [Key in keyof Networks]: Networks[Key]['chainId'];
};

export const isTestNetwork = ({ coin }: KnownNetwork): boolean => coin?.coinType === TEST_COIN_TYPE;

/** The networks that have a position in a list, in order. */
export function listNetworksOf(list: keyof NonNullable<KnownNetwork['places']>): KnownNetwork[] {
  const placeOf = ({ places }: KnownNetwork) => places?.[list] ?? 0;
  return KNOWN_NETWORKS.filter(placeOf).sort((one, other) => placeOf(one) - placeOf(other));
}
