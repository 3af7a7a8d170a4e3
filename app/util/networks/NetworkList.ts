import { BUILT_IN_NETWORKS, BuiltInNetworkName, NetworkNickname } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import type { ImageSourcePropType } from 'react-native';
import { RPC } from '~/constants/network';
import { networkImages } from '~/images/networks';

export type BuiltInNetwork = {
  name: string;
  shortName: string;
  networkType: string;
  /** Absent for the entry that stands for every added network. */
  chainId?: Hex;
  imageSource?: ImageSourcePropType;
};

const IMAGES: Readonly<Record<BuiltInNetworkName, ImageSourcePropType>> = {
  mainnet: networkImages.ethereum,
  'tivra-mainnet': networkImages.tivra,
  'base-mainnet': networkImages.base,
  'arbitrum-mainnet': networkImages.arbitrum,
  'bsc-mainnet': networkImages.bnb,
  'optimism-mainnet': networkImages.optimism,
  'polygon-mainnet': networkImages.polygon,
  'sei-mainnet': networkImages.sei,
  'monad-mainnet': networkImages.monad,
  'avalanche-mainnet': networkImages.avalanche,
  sepolia: networkImages.sepolia,
  'tivra-sepolia': networkImages.tivraTestnet,
  'megaeth-testnet': networkImages.megaethTestnet,
  'monad-testnet': networkImages.monadTestnet,
};

const names = Object.values(BuiltInNetworkName);

/** The networks that the wallet knows by itself, by network type. */
export const NetworkList: Readonly<Record<BuiltInNetworkName | typeof RPC, BuiltInNetwork>> = {
  ...(Object.fromEntries(
    names.map((name) => [
      name,
      {
        name: NetworkNickname[name],
        shortName: NetworkNickname[name],
        networkType: name,
        chainId: BUILT_IN_NETWORKS[name].chainId,
        imageSource: IMAGES[name],
      },
    ]),
  ) as Record<BuiltInNetworkName, BuiltInNetwork>),
  [RPC]: { name: 'Private network', shortName: 'Private network', networkType: RPC },
};

export function getNetworkByType(networkType: string | undefined): BuiltInNetwork | undefined {
  return networkType !== undefined && Object.hasOwn(NetworkList, networkType)
    ? NetworkList[networkType as keyof typeof NetworkList]
    : undefined;
}

/** The built-in network types. */
export function getAllNetworks(): string[] {
  return [...names];
}

export function getDefaultNetworkByChainId(chainId: string): BuiltInNetwork | undefined {
  return names.map((name) => NetworkList[name]).find((network) => network.chainId === chainId);
}
