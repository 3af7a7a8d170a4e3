import {
  BUILT_IN_NETWORKS,
  BuiltInNetworkName,
  ChainId,
  getNodaraNetworkConfiguration,
  NetworkNickname,
  POPULAR_NETWORK_NAMES,
} from '@nembra/network-controller';
import { BtcScope, type CaipChainId, CHAIN_IDS, type Hex, SolScope, TrxScope, XlmScope } from '@nembra/primitives';
import type { ImageSourcePropType } from 'react-native';
import { networkImages } from '~/images/networks';
import { buildSettings } from '~/platform/build-settings';
import { NetworkList } from './NetworkList';

export type PopularNetwork = {
  chainId: Hex;
  nickname: string;
  ticker: string;
  /** As it is stored: with a placeholder where the project's key belongs. */
  rpcUrl: string;
  rpcPrefs: { blockExplorerUrl: string; imageSource?: ImageSourcePropType };
};

/** The popular networks that are offered beside Ethereum and Tivra, which every wallet has. */
export const PopularList: readonly PopularNetwork[] = POPULAR_NETWORK_NAMES.filter(
  (name) => name !== BuiltInNetworkName.Mainnet && name !== BuiltInNetworkName.TivraMainnet,
).map((name) => ({
  chainId: ChainId[name],
  nickname: NetworkNickname[name],
  ticker: BUILT_IN_NETWORKS[name].ticker,
  rpcUrl: getNodaraNetworkConfiguration(name, buildSettings.nodeUrlForm).rpcEndpoints[0]?.url ?? '',
  rpcPrefs: {
    blockExplorerUrl: BUILT_IN_NETWORKS[name].rpcPrefs.blockExplorerUrl,
    imageSource: NetworkList[name].imageSource,
  },
}));

type KnownNetwork = { chainId: Hex; nickname: string; ticker: string; rpcPrefs: { imageSource: ImageSourcePropType } };

const known = (chainId: Hex, nickname: string, ticker: string, imageSource: ImageSourcePropType): KnownNetwork => ({
  chainId,
  nickname,
  ticker,
  rpcPrefs: { imageSource },
});

/** Networks that the wallet does not offer but recognises when somebody adds them. */
export const UnpopularNetworkList: readonly KnownNetwork[] = [
  known(CHAIN_IDS.CELO, 'Celo', 'CELO', networkImages.celo),
  known(CHAIN_IDS.FANTOM, 'Fantom', 'FTM', networkImages.fantom),
  known(CHAIN_IDS.GNOSIS, 'Gnosis', 'XDAI', networkImages.gnosis),
  known(CHAIN_IDS.HYPER_EVM, 'HyperEVM', 'HYPE', networkImages.hyperevm),
  known(CHAIN_IDS.MANTLE, 'Mantle', 'MNT', networkImages.mantle),
  known(CHAIN_IDS.MEGAETH_MAINNET, 'MegaETH', 'ETH', networkImages.megaeth),
  known(CHAIN_IDS.ROBINHOOD, 'Robinhood Chain', 'ETH', networkImages.robinhood),
  known(CHAIN_IDS.SCROLL, 'Scroll', 'ETH', networkImages.scroll),
  known(CHAIN_IDS.ZKSYNC_ERA, 'zkSync Era', 'ETH', networkImages.zksync),
];

/** Pictures of networks that no other list has. */
export const CustomNetworkImgMapping: Readonly<Record<Hex, ImageSourcePropType>> = {
  [CHAIN_IDS.MEGAETH_TESTNET_V2]: networkImages.megaethTestnet,
  [CHAIN_IDS.TIVRA_GOERLI]: networkImages.tivraTestnet,
};

const namedNetworks = [
  ...Object.values(BuiltInNetworkName).map((name) => ({
    chainId: ChainId[name],
    nickname: NetworkNickname[name],
    ticker: BUILT_IN_NETWORKS[name].ticker,
  })),
  ...UnpopularNetworkList,
];

/** Display names by hex chain id. */
export const NETWORK_TO_NAME_MAP: Readonly<Record<Hex, string>> = Object.fromEntries(
  namedNetworks.map(({ chainId, nickname }) => [chainId, nickname]),
);

/** Short names by hex chain id, or by CAIP-2 id for networks that are no EVM networks. */
export const NETWORK_TO_SHORT_NETWORK_NAME_MAP: Readonly<Record<string, string>> = {
  ...NETWORK_TO_NAME_MAP,
  [CHAIN_IDS.BSC]: 'BNB',
  [CHAIN_IDS.OPTIMISM]: 'OP',
  [SolScope.Mainnet]: 'Solana',
  [BtcScope.Mainnet]: 'Bitcoin',
  [TrxScope.Mainnet]: 'Tron',
  [XlmScope.Pubnet]: 'Stellar',
};

/** Symbols of the native currencies by hex chain id. */
export const CURRENCY_SYMBOL_BY_CHAIN_ID: Readonly<Record<Hex, string>> = Object.fromEntries(
  namedNetworks.map(({ chainId, ticker }) => [chainId, ticker]),
);

/** EVM networks by their hex ids, all others by their CAIP-2 ids. */
export const POPULAR_NETWORK_CHAIN_IDS: ReadonlySet<Hex | CaipChainId> = new Set<Hex | CaipChainId>([
  ...PopularList.map(({ chainId }) => chainId),
  CHAIN_IDS.MAINNET,
  CHAIN_IDS.TIVRA_MAINNET,
  SolScope.Mainnet,
  BtcScope.Mainnet,
  TrxScope.Mainnet,
  XlmScope.Pubnet,
]);

/** The same ids: EVM networks have their hex ids here too. */
export const POPULAR_NETWORK_CHAIN_IDS_CAIP: ReadonlySet<Hex | CaipChainId> = new Set(POPULAR_NETWORK_CHAIN_IDS);
