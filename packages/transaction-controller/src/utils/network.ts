import type { NetworkClient, NetworkClientId } from '@nembra/network-controller';
import { type Hex, QuantitySchema } from '@nembra/primitives';
import * as v from 'valibot';
import type { TransactionControllerMessenger } from '../messenger';

/** A hex string as nodes write amounts and byte strings: "0x" alone is the empty byte string. */
export const HexSchema = v.custom<Hex>((value) => typeof value === 'string' && /^0x[0-9a-fA-F]*$/.test(value));

export type NetworkRequest = { messenger: TransactionControllerMessenger; networkClientId: NetworkClientId };

/** Makes one JSON-RPC call and checks the result against the schema. */
export async function rpcRequest<Result>({
  messenger,
  networkClientId,
  method,
  params,
  schema,
}: NetworkRequest & {
  method: string;
  params: unknown[];
  schema: v.GenericSchema<unknown, Result>;
}): Promise<Result> {
  const { provider } = getNetworkClient({ messenger, networkClientId });
  const answer = await provider.request({ method, params });
  const { success, output } = v.safeParse(schema, answer);
  if (!success) throw new Error(`The node's answer to ${method} makes no sense`);
  return output;
}

export function getNetworkClient({ messenger, networkClientId }: NetworkRequest): NetworkClient {
  return messenger.call('NetworkController:getNetworkClientById', networkClientId);
}

export function getChainId(request: NetworkRequest): Hex {
  return getNetworkClient(request).configuration.chainId;
}

/** The network client of a chain: the preferred one if it exists and serves that chain, else the chain's default. */
export function getNetworkClientId({
  messenger,
  chainId,
  networkClientId,
}: {
  messenger: TransactionControllerMessenger;
  chainId?: Hex;
  networkClientId?: NetworkClientId;
}): NetworkClientId {
  if (networkClientId) {
    try {
      const isOfChain = !chainId || getChainId({ messenger, networkClientId }) === chainId;
      if (isOfChain) return networkClientId;
    } catch (error) {
      if (!chainId) throw error;
    }
  }
  if (!chainId) throw new Error('Neither a chain nor a network client was named');
  return messenger.call('NetworkController:findNetworkClientIdByChainId', chainId);
}

export function getCode(request: NetworkRequest & { address: Hex }): Promise<Hex> {
  return rpcRequest({ ...request, method: 'eth_getCode', params: [request.address, 'latest'], schema: HexSchema });
}

export function getBalance(request: NetworkRequest & { address: Hex }): Promise<Hex> {
  return rpcRequest({
    ...request,
    method: 'eth_getBalance',
    params: [request.address, 'latest'],
    schema: QuantitySchema,
  });
}
