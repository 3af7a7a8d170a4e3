/*
 * Joins the stored network configurations with the record of enabled networks, and gives lists
 * flat entries with their counts. useProcessedNetworks builds the entries from the popular or the
 * custom list; the exported hooks then filter them by namespace or by the account's addresses and
 * add the counts in withStatistics. Both steps are memoized, so a component gets the same object
 * again until one of the inputs changes.
 */
import { type CaipChainId, KnownCaipNamespace, parseCaipChainId } from '@nembra/primitives';
import { useMemo } from 'react';
import type { ImageSourcePropType } from 'react-native';
import { useSelector } from 'react-redux';
import { useNetworkEnablement } from '~/hooks/useNetworkEnablement';
import { selectSelectedAccountGroupInternalAccounts } from '~/selectors/accountTreeController';
import {
  selectCustomNetworkConfigurationsByCaipChainId,
  selectPopularNetworkConfigurationsByCaipChainId,
} from '~/selectors/networkController';
import { selectEnabledNetworksByNamespace } from '~/selectors/networkEnablementController';
import { getNetworkImageSource } from '~/util/networks';

/**
 * The two network lists in the settings. Not to be confused with the network controller's `NetworkType`, which names
 * the built-in networks.
 */
export const NetworkType = { Popular: 'popular', Custom: 'custom' } as const;
export type NetworkType = (typeof NetworkType)[keyof typeof NetworkType];

/**
 * Both id and caipChainId hold the same value.
 */
export type ProcessedNetwork = {
  id: CaipChainId;
  name: string;
  caipChainId: CaipChainId;
  /** Whether the wallet shows the network. */
  isSelected: boolean;
  imageSource?: ImageSourcePropType;
  /** The stored address of the default endpoint. */
  networkTypeOrRpcUrl?: string;
  hasMultipleRpcs: boolean;
};

/** The networks of the same kind (such as EVM) as the selected one. */
export function useNetworksByNamespace({ networkType }: { networkType: NetworkType }) {
  return useNetworksByCustomNamespace({ networkType, namespace: useNetworkEnablement().namespace });
}

export function useNetworksByCustomNamespace({
  networkType,
  namespace,
}: {
  networkType: NetworkType;
  namespace: string;
}) {
  const networks = useProcessedNetworks(networkType);
  const enabled = useSelector(selectEnabledNetworksByNamespace);
  // The total covers all namespaces and both lists, unlike the other counts, which cover only the
  // filtered networks. For { eip155: { "0x1": true, "0x89": false }, solana: { a: true } } it is
  // 2.
  return useMemo(
    () => ({
      ...withStatistics(networks.filter((network) => namespaceOf(network) === namespace)),
      totalEnabledNetworksCount: Object.values(enabled).flatMap(Object.values).filter(Boolean).length,
    }),
    [networks, namespace, enabled],
  );
}

/** All networks on which the selected account has an address. */
export function useUsableNetworks({ networkType }: { networkType: NetworkType }) {
  const networks = useProcessedNetworks(networkType);
  const accounts = useSelector(selectSelectedAccountGroupInternalAccounts);
  return useMemo(() => {
    // EVM networks pass without a look at the accounts. For the others, an account of the selected
    // group must have exactly this chain among its scopes.
    const isUsable = (network: ProcessedNetwork) =>
      namespaceOf(network) === KnownCaipNamespace.Eip155 ||
      accounts.some(({ scopes }) => scopes.includes(network.caipChainId));
    return withStatistics(networks.filter(isUsable));
  }, [networks, accounts]);
}

function useProcessedNetworks(networkType: NetworkType): ProcessedNetwork[] {
  const enabled = useSelector(selectEnabledNetworksByNamespace);
  // Only the selector depends on the type, not the hook call, so the order of hooks stays the same
  // if the type changes.
  const configurations = useSelector(
    networkType === NetworkType.Popular
      ? selectPopularNetworkConfigurationsByCaipChainId
      : selectCustomNetworkConfigurationsByCaipChainId,
  );
  return useMemo(
    () =>
      configurations.map((configuration) => {
        // Enabled networks are recorded by namespace and then by chainId, not by the CAIP id, so
        // both ids are needed. A missing namespace or entry counts as not selected.
        const { caipChainId, chainId, name } = configuration;
        // A configuration without a list of endpoints gets no address and counts as not having
        // several.
        const evm = 'rpcEndpoints' in configuration ? configuration : undefined;
        return {
          id: caipChainId,
          name,
          caipChainId,
          isSelected: enabled[namespaceOf(configuration)]?.[chainId] === true,
          imageSource: getNetworkImageSource({ chainId: caipChainId }),
          networkTypeOrRpcUrl: evm?.rpcEndpoints[evm.defaultRpcEndpointIndex]?.url,
          hasMultipleRpcs: (evm?.rpcEndpoints.length ?? 0) > 1,
        };
      }),
    [configurations, enabled],
  );
}

/**
 * Gives "eip155" for "eip155:1".
 */
const namespaceOf = ({ caipChainId }: { caipChainId: CaipChainId }) => parseCaipChainId(caipChainId).namespace;

/**
 * An empty list does not count as fully selected, although both counts are 0. With 2 of 3 networks
 * selected, areAnyNetworksSelected is true and areAllNetworksSelected is false.
 */
function withStatistics(networks: ProcessedNetwork[]) {
  const selectedNetworks = networks.filter(({ isSelected }) => isSelected);
  return {
    networks,
    selectedNetworks,
    areAllNetworksSelected: networks.length > 0 && selectedNetworks.length === networks.length,
    areAnyNetworksSelected: selectedNetworks.length > 0,
    networkCount: networks.length,
    selectedCount: selectedNetworks.length,
  };
}
