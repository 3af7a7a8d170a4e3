import { BuiltInNetworkName } from '@nembra/network-controller';
import { type Hex, KNOWN_NETWORKS } from '@nembra/primitives';
import type { ImageSourcePropType } from 'react-native';
import { RPC } from '~/constants/network';
import { getPictureOfNetwork } from '~/images/networks';

export type BuiltInNetwork = {
  name: string;
  shortName: string;
  networkType: string;
  /** Absent for `rpc`, the entry for all networks that the user has added. */
  chainId?: Hex;
  imageSource?: ImageSourcePropType;
};

const names = Object.values(BuiltInNetworkName);

export const NetworkList: Readonly<Record<BuiltInNetworkName | typeof RPC, BuiltInNetwork>> = {
  ...(Object.fromEntries(
    KNOWN_NETWORKS.flatMap((network) => {
      const { chainId, name, builtIn } = network;
      if (!builtIn) return [];
      const networkType = builtIn.client;
      return [
        [networkType, { name, shortName: name, networkType, chainId, imageSource: getPictureOfNetwork(network) }],
      ];
    }),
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
