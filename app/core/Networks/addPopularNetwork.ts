import {
  type AddNetworkFields,
  ChainId,
  getNodaraNetworkConfiguration,
  POPULAR_NETWORK_NAMES,
  PROJECT_ID_PLACEHOLDER,
} from '@nembra/network-controller';
import { type Hex, RpcEndpointType } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { buildSettings } from '~/platform/build-settings';
import { onSetRpcTarget } from './switchNetwork';

export type NetworkToAdd = {
  chainId: Hex;
  nickname: string;
  ticker: string;
  rpcUrl: string;
  failoverRpcUrls?: string[];
  rpcPrefs: { blockExplorerUrl?: string };
};

/** Adds a network if the wallet lacks it, and selects it by default. Throws if it cannot be added. */
export async function addPopularNetwork(network: NetworkToAdd, isToBeSelected = true): Promise<void> {
  const { NetworkController } = EngineHolder.context;
  const configuration =
    NetworkController.getNetworkConfigurationByChainId(network.chainId) ??
    NetworkController.addNetwork(toNetworkConfiguration(network));
  if (isToBeSelected) await onSetRpcTarget(configuration);
}

/**
 * Returns the configuration to store for a network. For a network of the node provider, that is the provider's own
 * one.
 */
export function toNetworkConfiguration(network: NetworkToAdd): AddNetworkFields {
  const { chainId, nickname, ticker, rpcUrl, failoverRpcUrls } = network;
  const { blockExplorerUrl } = network.rpcPrefs;
  const nodaraName = POPULAR_NETWORK_NAMES.find((name) => ChainId[name] === chainId);
  if (nodaraName && rpcUrl.includes(PROJECT_ID_PLACEHOLDER)) {
    return getNodaraNetworkConfiguration(nodaraName, buildSettings.nodeUrlForm);
  }
  return {
    chainId,
    name: nickname,
    nativeCurrency: ticker,
    blockExplorerUrls: blockExplorerUrl ? [blockExplorerUrl] : [],
    defaultBlockExplorerUrlIndex: blockExplorerUrl ? 0 : undefined,
    rpcEndpoints: [{ type: RpcEndpointType.Custom, url: rpcUrl, failoverUrls: failoverRpcUrls, name: nickname }],
    defaultRpcEndpointIndex: 0,
  };
}
