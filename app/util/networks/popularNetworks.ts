import {
  BUILT_IN_NETWORKS,
  BuiltInNetworkName,
  ChainId,
  getNodaraNetworkConfiguration,
  NetworkNickname,
  POPULAR_NETWORK_NAMES,
} from '@nembra/network-controller';
import {
  BtcScope,
  type CaipChainId,
  CHAIN_IDS,
  type Hex,
  isTestNetwork,
  KNOWN_NETWORKS,
  SolScope,
  TrxScope,
  XlmScope,
} from '@nembra/primitives';
import type { ImageSourcePropType } from 'react-native';
import { getPictureOfNetwork } from '~/images/networks';
import { buildSettings } from '~/platform/build-settings';
import { NetworkList } from './NetworkList';

export type PopularNetwork = {
  chainId: Hex;
  nickname: string;
  ticker: string;
  /** Contains a placeholder instead of the project's key. */
  rpcUrl: string;
  rpcPrefs: { blockExplorerUrl: string; imageSource?: ImageSourcePropType };
};

/** The popular networks that the user can add. Ethereum and Tivra are missing, since every wallet has them. */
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

type RecognisedNetwork = {
  chainId: Hex;
  nickname: string;
  ticker: string;
  rpcPrefs: { imageSource?: ImageSourcePropType };
};

const withPicture = KNOWN_NETWORKS.filter(({ picture }) => picture);

/** Networks that the wallet does not offer, but recognises when the user adds them. */
export const UnpopularNetworkList: readonly RecognisedNetwork[] = withPicture
  .filter((network) => !network.builtIn && !isTestNetwork(network))
  .map((network) => ({
    chainId: network.chainId,
    nickname: network.name,
    ticker: network.coin?.symbol ?? '',
    rpcPrefs: { imageSource: getPictureOfNetwork(network) },
  }));

/** Pictures of networks that no other list has. */
export const CustomNetworkImgMapping: Readonly<Record<Hex, ImageSourcePropType | undefined>> = Object.fromEntries(
  withPicture
    .filter((network) => !network.builtIn && isTestNetwork(network))
    .map((network) => [network.chainId, getPictureOfNetwork(network)]),
);

const namedNetworks = withPicture.filter((network) => network.builtIn || !isTestNetwork(network));

export const NETWORK_TO_NAME_MAP: Readonly<Record<Hex, string>> = Object.fromEntries(
  namedNetworks.map(({ chainId, name }) => [chainId, name]),
);

/** Short names by hex chain id, or by CAIP-2 id for non-EVM networks. */
export const NETWORK_TO_SHORT_NETWORK_NAME_MAP: Readonly<Record<string, string>> = {
  ...Object.fromEntries(namedNetworks.map(({ chainId, name, shortName = name }) => [chainId, shortName])),
  [SolScope.Mainnet]: 'Solana',
  [BtcScope.Mainnet]: 'Bitcoin',
  [TrxScope.Mainnet]: 'Tron',
  [XlmScope.Pubnet]: 'Stellar',
};

export const CURRENCY_SYMBOL_BY_CHAIN_ID: Readonly<Record<Hex, string>> = Object.fromEntries(
  namedNetworks.map(({ chainId, coin }) => [chainId, coin?.symbol ?? '']),
);

/** The popular networks' chain ids: hex ids for EVM networks, CAIP-2 ids for all others. */
export const POPULAR_NETWORK_CHAIN_IDS: ReadonlySet<Hex | CaipChainId> = new Set<Hex | CaipChainId>([
  ...PopularList.map(({ chainId }) => chainId),
  CHAIN_IDS.MAINNET,
  CHAIN_IDS.TIVRA_MAINNET,
  SolScope.Mainnet,
  BtcScope.Mainnet,
  TrxScope.Mainnet,
  XlmScope.Pubnet,
]);

/** Despite its name, this set equals `POPULAR_NETWORK_CHAIN_IDS`: it holds hex ids for EVM networks. */
export const POPULAR_NETWORK_CHAIN_IDS_CAIP: ReadonlySet<Hex | CaipChainId> = new Set(POPULAR_NETWORK_CHAIN_IDS);
