import { QuantitySchema } from '@nembra/primitives';
import * as v from 'valibot';
import type { BatchCall, CallCost } from '../types';
import { rpcRequest } from '../utils/network';
import type { BatchContext } from './types';

export type BatchStopReason = 'would-fail' | 'needs-more-gas' | 'price-rose';

/** The batch was ended before a call that no longer is what was approved. */
export class BatchStoppedError extends Error {
  override readonly name = 'BatchStoppedError';

  constructor(
    message: string,
    readonly reason: BatchStopReason,
  ) {
    super(message);
  }
}

/** Fails unless the call would succeed now, within its limit where it has one. */
export async function checkCallGas(
  { params }: BatchCall,
  limit: string | undefined,
  { estimateGas, request: { from, networkClientId } }: BatchContext,
): Promise<void> {
  const { gas, simulationFails } = await estimateGas({ ...params, from }, networkClientId);
  if (simulationFails) {
    throw new BatchStoppedError(`A call of the batch would fail: ${simulationFails.reason}`, 'would-fail');
  }
  if (limit && BigInt(gas) > BigInt(limit)) {
    throw new BatchStoppedError('A call of the batch needs more gas than its limit', 'needs-more-gas');
  }
}

const BlockSchema = v.object({ baseFeePerGas: v.nullish(QuantitySchema) });

/** Fails when no block takes the approved price any more: the call would hold up the account, and run much later. */
export async function checkCallPrice(
  { gasPrice, maxFeePerGas }: CallCost,
  { messenger, request: { networkClientId } }: BatchContext,
): Promise<void> {
  const { baseFeePerGas } = await rpcRequest({
    messenger,
    networkClientId,
    method: 'eth_getBlockByNumber',
    params: ['latest', false],
    schema: BlockSchema,
  });
  if (BigInt(baseFeePerGas ?? 0) > BigInt(maxFeePerGas ?? gasPrice ?? 0)) {
    throw new BatchStoppedError('The price of gas has risen above the approved maximum', 'price-rose');
  }
}
