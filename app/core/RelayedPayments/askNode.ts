import type { NetworkClient } from '@nembra/network-controller';
import { type Hex, QuantitySchema } from '@nembra/primitives';
import * as v from 'valibot';
import type { PublishHooksMessenger } from './types';

export type Network = { messenger: PublishHooksMessenger; networkClientId: string };

/** Any messenger that may look up a network. */
export type NodeSource = {
  messenger: {
    call(action: 'NetworkController:getNetworkClientById', networkClientId: string): Pick<NetworkClient, 'provider'>;
  };
  networkClientId: string;
};

/** Sends one request to the node of a network. */
export async function askNode<Schema extends v.GenericSchema>(
  { messenger, networkClientId }: NodeSource,
  method: string,
  params: unknown[],
  schema: Schema,
): Promise<v.InferOutput<Schema>> {
  const { provider } = messenger.call('NetworkController:getNetworkClientById', networkClientId);
  return v.parse(schema, await provider.request({ method, params }));
}

const BlockSchema = v.object({ number: QuantitySchema, timestamp: QuantitySchema });

/** Returns the number and the time, in seconds, of the latest block. */
export async function getLatestBlock(network: NodeSource): Promise<{ number: Hex; timestamp: number }> {
  const { number, timestamp } = await askNode(network, 'eth_getBlockByNumber', ['latest', false], BlockSchema);
  return { number: number as Hex, timestamp: Number(timestamp) };
}
