import type { NetworkClientId, Provider } from '@nembra/network-controller';
import { type Hex, RpcEndpointType } from '@nembra/primitives';
import type { TransactionPayControllerMessenger } from '../types';

type RpcRequest = {
  messenger: TransactionPayControllerMessenger;
  chainId: Hex;
  method: string;
  params: unknown[];
  /** Prefers the node provider if the network has an endpoint there. */
  options?: { preferNodara?: boolean };
};

export const getNetworkClientId = (messenger: TransactionPayControllerMessenger, chainId: Hex): NetworkClientId =>
  messenger.call('NetworkController:findNetworkClientIdByChainId', chainId);

/** A node of the chain; undefined if the wallet does not know the chain. */
export function findNode(messenger: TransactionPayControllerMessenger, chainId: Hex): Provider | undefined {
  try {
    const networkClientId = getNetworkClientId(messenger, chainId);
    return messenger.call('NetworkController:getNetworkClientById', networkClientId).provider;
  } catch {
    return undefined;
  }
}

/** Sends one JSON-RPC request to a node of the chain. The answer is not checked. */
export function rpcRequest({ messenger, chainId, method, params, options }: RpcRequest): Promise<unknown> {
  const network = options?.preferNodara
    ? messenger.call('NetworkController:getNetworkConfigurationByChainId', chainId)
    : undefined;
  const ofProvider = network?.rpcEndpoints.find(({ type }) => type === RpcEndpointType.Nodara);
  const networkClientId = ofProvider?.networkClientId ?? getNetworkClientId(messenger, chainId);
  const { provider } = messenger.call('NetworkController:getNetworkClientById', networkClientId);
  return provider.request({ method, params });
}
