import {
  BtcScope,
  type CaipChainId,
  type Hex,
  isCaipChainId,
  isTestNetwork,
  KNOWN_NETWORKS,
  KnownCaipNamespace,
  parseCaipChainId,
  SolScope,
  TrxScope,
  toHex,
  XlmScope,
} from '@nembra/primitives';
import type { ImageSourcePropType } from 'react-native';
import { getPictureOfNetwork, networkImages } from '~/images/networks';
import { getDefaultNetworkByChainId, getNetworkByType } from './NetworkList';
import { CustomNetworkImgMapping, PopularList, UnpopularNetworkList } from './popularNetworks';

type NetworkReference = { networkType?: string; chainId: string };

const foundImages = new Map<string, ImageSourcePropType | undefined>();

/** The picture of a network, given by its hex or CAIP-2 chain id. */
export function getNetworkImageSource({ networkType, chainId }: NetworkReference): ImageSourcePropType | undefined {
  const key = `${networkType ?? 'any'}-${chainId}`;
  if (!foundImages.has(key)) foundImages.set(key, findImage({ networkType, chainId }));
  return foundImages.get(key);
}

function findImage({ networkType, chainId }: NetworkReference): ImageSourcePropType | undefined {
  if (!isCaipChainId(chainId)) return findEvmImage({ networkType, chainId: chainId as Hex });
  const { namespace, reference } = parseCaipChainId(chainId);
  if (namespace !== KnownCaipNamespace.Eip155) return getNonEvmNetworkImageSourceByChainId(chainId);
  // "eip155:0" stands for every EVM network.
  return findEvmImage({ networkType, chainId: toHex(reference === '0' ? '1' : reference) });
}

function findEvmImage({ networkType, chainId }: { networkType?: string; chainId: Hex }) {
  const builtIn = getDefaultNetworkByChainId(chainId);
  if (builtIn) return builtIn.imageSource;
  const known = [...UnpopularNetworkList, ...PopularList].find((network) => network.chainId === chainId);
  if (known) return known.rpcPrefs.imageSource;
  return CustomNetworkImgMapping[chainId] ?? getNetworkByType(networkType)?.imageSource;
}

/** The picture of a test network that the wallet knows. */
export function getTestNetImageByChainId(chainId: string): ImageSourcePropType | undefined {
  const network = KNOWN_NETWORKS.find((known) => known.chainId === chainId);
  return network && isTestNetwork(network) ? getPictureOfNetwork(network) : undefined;
}

const NON_EVM_IMAGES: Readonly<Record<CaipChainId, ImageSourcePropType>> = {
  [SolScope.Mainnet]: networkImages.solana,
  [SolScope.Devnet]: networkImages.solanaDevnet,
  [BtcScope.Mainnet]: networkImages.bitcoin,
  [BtcScope.Testnet]: networkImages.bitcoinTestnet,
  [BtcScope.Testnet4]: networkImages.bitcoinTestnet,
  [BtcScope.Regtest]: networkImages.bitcoinTestnet,
  [BtcScope.Signet]: networkImages.bitcoinSignet,
  [TrxScope.Mainnet]: networkImages.tron,
  [TrxScope.Nile]: networkImages.tron,
  [TrxScope.Shasta]: networkImages.tron,
  [XlmScope.Pubnet]: networkImages.xlm,
};

export function getNonEvmNetworkImageSourceByChainId(chainId: CaipChainId): ImageSourcePropType | undefined {
  return NON_EVM_IMAGES[chainId];
}
