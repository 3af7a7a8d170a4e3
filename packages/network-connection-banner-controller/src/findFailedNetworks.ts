import { type NetworkMetadata, type NetworkState, NetworkStatus } from '@nembra/network-controller';
import type { NetworkEnablementControllerState } from '@nembra/network-enablement-controller';
import { type Hex, KnownCaipNamespace, type NetworkConfiguration, type RpcEndpoint } from '@nembra/primitives';
import type { FailedNetwork } from './types';

type IsNodaraUrl = (url: string) => boolean;
type EnabledNetwork = NetworkConfiguration & { defaultRpcEndpoint: RpcEndpoint; metadata?: NetworkMetadata };

/** The enabled networks that did not answer when they were checked. */
export function findFailedNetworks(
  networkState: NetworkState,
  enablementState: NetworkEnablementControllerState,
  isNodaraUrl: IsNodaraUrl,
): FailedNetwork[] {
  return collectEnabledNetworks(networkState, enablementState)
    .filter(({ metadata }) => metadata && metadata.status !== NetworkStatus.Available)
    .map((network) => buildFailedNetwork(network, isNodaraUrl));
}

function collectEnabledNetworks(
  { networkConfigurationsByChainId, networksMetadata }: NetworkState,
  { enabledNetworkMap }: NetworkEnablementControllerState,
): EnabledNetwork[] {
  return Object.entries(enabledNetworkMap[KnownCaipNamespace.Eip155] ?? {}).flatMap(([chainId, isEnabled]) => {
    const configuration = networkConfigurationsByChainId[chainId as Hex];
    const defaultRpcEndpoint = configuration?.rpcEndpoints[configuration.defaultRpcEndpointIndex];
    if (!isEnabled || !configuration || !defaultRpcEndpoint) return [];
    return [{ ...configuration, defaultRpcEndpoint, metadata: networksMetadata[defaultRpcEndpoint.networkClientId] }];
  });
}

function buildFailedNetwork(
  { chainId, name, rpcEndpoints, defaultRpcEndpoint: { networkClientId, url } }: EnabledNetwork,
  isNodaraUrl: IsNodaraUrl,
): FailedNetwork {
  const isNodaraEndpoint = isNodaraUrl(url);
  const switchable = isNodaraEndpoint ? undefined : rpcEndpoints.find((endpoint) => isNodaraUrl(endpoint.url));
  return {
    chainId,
    networkClientId,
    name,
    rpcUrl: url,
    isNodaraEndpoint,
    switchableNodaraNetworkClientId: switchable?.networkClientId ?? null,
  };
}
