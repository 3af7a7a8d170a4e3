import { type Hex, type NetworkConfiguration, RpcEndpointType } from '@nembra/primitives';
import {
  BUILT_IN_NETWORKS,
  type BuiltInNetworkName,
  ChainId,
  DEFAULT_CUSTOM_NETWORKS,
  DEFAULT_NODARA_NETWORKS,
  NetworkNickname,
  NetworksTicker,
} from './builtInNetworks';
import { getStoredNodaraUrl, type NodeUrlForm } from './nodeProvider';
import type { NetworkState } from './types';

/** The node URLs of the built-in networks. */
export type NodeAddresses = {
  nodeUrlForm: NodeUrlForm;
  /** The URLs for built-in networks that the node provider does not serve. A network without a URL is left out. */
  customRpcUrls?: Partial<Record<BuiltInNetworkName, string>>;
  /** Replace the networks' default block explorers. */
  blockExplorerUrls?: Partial<Record<BuiltInNetworkName, string>>;
};

/** The state of a new wallet: the default networks, with Ethereum selected. */
export function getDefaultNetworkControllerState({
  nodeUrlForm,
  customRpcUrls = {},
  blockExplorerUrls = {},
}: NodeAddresses): NetworkState {
  const customNetworks = DEFAULT_CUSTOM_NETWORKS.flatMap((name) => {
    const rpcUrl = customRpcUrls[name];
    return rpcUrl ? [[ChainId[name], getCustomNetworkConfiguration(name, rpcUrl)] as const] : [];
  });
  const networkConfigurationsByChainId: NetworkState['networkConfigurationsByChainId'] = {
    ...getDefaultNodaraNetworkConfigurationsByChainId(nodeUrlForm),
    ...Object.fromEntries(customNetworks),
  };
  for (const [name, url] of Object.entries(blockExplorerUrls)) {
    const configuration = networkConfigurationsByChainId[ChainId[name as BuiltInNetworkName]];
    if (configuration) configuration.blockExplorerUrls = [url];
  }
  return { selectedNetworkClientId: 'mainnet', networkConfigurationsByChainId, networksMetadata: {} };
}

export function getDefaultNodaraNetworkConfigurationsByChainId(
  nodeUrlForm: NodeUrlForm,
): Record<Hex, NetworkConfiguration> {
  return Object.fromEntries(
    DEFAULT_NODARA_NETWORKS.map((name) => [ChainId[name], getNodaraNetworkConfiguration(name, nodeUrlForm)]),
  );
}

/** The configuration of a network that the node provider serves. */
export function getNodaraNetworkConfiguration(
  name: BuiltInNetworkName,
  nodeUrlForm: NodeUrlForm,
): NetworkConfiguration {
  return createConfiguration(name, { type: RpcEndpointType.Nodara, url: getStoredNodaraUrl(nodeUrlForm, name) });
}

/** The configuration of a built-in network with its own node. */
export function getCustomNetworkConfiguration(name: BuiltInNetworkName, rpcUrl: string): NetworkConfiguration {
  return createConfiguration(name, { type: RpcEndpointType.Custom, url: rpcUrl });
}

function createConfiguration(
  name: BuiltInNetworkName,
  endpoint: { type: RpcEndpointType; url: string },
): NetworkConfiguration {
  return {
    chainId: ChainId[name],
    name: NetworkNickname[name],
    nativeCurrency: NetworksTicker[name],
    blockExplorerUrls: [BUILT_IN_NETWORKS[name].rpcPrefs.blockExplorerUrl],
    defaultBlockExplorerUrlIndex: 0,
    rpcEndpoints: [{ ...endpoint, networkClientId: name, failoverUrls: [] }],
    defaultRpcEndpointIndex: 0,
  };
}
