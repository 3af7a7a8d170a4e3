import { type Hex, isHex } from '@nembra/primitives';
import type { TransactionPayControllerMessenger } from '../types';

type RpcRequest = {
  messenger: TransactionPayControllerMessenger;
  chainId: Hex;
  method: string;
  params: unknown[];
  /** Asks for the node provider's endpoint where the network has one. */
  options?: { preferNodara?: boolean };
};

/** The answer is not checked. */
export async function rpcRequest<Result = unknown>({
  messenger,
  chainId,
  method,
  params,
  options,
}: RpcRequest): Promise<Result> {
  const networkClientId =
    (options?.preferNodara && findNodaraClientId(messenger, chainId)) || getNetworkClientId(messenger, chainId);
  const { provider } = messenger.call('NetworkController:getNetworkClientById', networkClientId);
  return provider.request<Result>({ method, params });
}

export function getNetworkClientId(messenger: TransactionPayControllerMessenger, chainId: Hex): string {
  return messenger.call('NetworkController:findNetworkClientIdByChainId', chainId);
}

/** Reads a quantity as the newest block has it. Some nodes do not know every name of it. */
export async function readQuantity(request: Omit<RpcRequest, 'params'> & { question: unknown }): Promise<bigint> {
  const { question, ...call } = request;
  const ask = (block: string) => rpcRequest({ ...call, params: [question, block] });
  const answer = await ask('latest').catch(() => ask('pending'));
  if (!isHex(answer)) throw new Error(`The node's answer to ${call.method} makes no sense`);
  return BigInt(answer);
}

function findNodaraClientId(messenger: TransactionPayControllerMessenger, chainId: Hex): string | undefined {
  const network = messenger.call('NetworkController:getNetworkConfigurationByChainId', chainId);
  return network?.rpcEndpoints.find(({ type }) => type === 'nodara')?.networkClientId;
}
