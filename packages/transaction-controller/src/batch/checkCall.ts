import { type Hex, QuantitySchema } from '@nembra/primitives';
import * as v from 'valibot';
import type { TransactionControllerMessenger } from '../messenger';
import type { BatchCall, BatchStopReason, CallCost } from '../types';
import { rpcRequest } from '../utils/network';
import { createDraft } from './createDraft';
import type { BatchContext } from './types';

/** The batch was stopped before a call that no longer matches what was approved. */
export class BatchStoppedError extends Error {
  override readonly name = 'BatchStoppedError';

  constructor(
    message: string,
    readonly reason: BatchStopReason,
  ) {
    super(message);
  }
}

export const wouldFail = (reason: string | undefined) =>
  new BatchStoppedError(`A call of the batch would fail: ${reason}`, 'would-fail');

/** Throws unless the call would succeed now, within its limit if it has one. Returns the gas limit to sign. */
export async function checkCallGas({ params }: BatchCall, limit: Hex | undefined, context: BatchContext): Promise<Hex> {
  if (!limit) {
    const draft = createDraft(params, context);
    await context.updateGasProperties(draft);
    if (draft.simulationFails) throw wouldFail(draft.simulationFails.reason);
    return draft.txParams.gas!;
  }
  const { from, networkClientId } = context.request;
  const { gas, simulationFails } = await context.estimateGas({ ...params, from }, networkClientId);
  if (simulationFails) throw wouldFail(simulationFails.reason);
  if (BigInt(gas) > BigInt(limit)) {
    throw new BatchStoppedError('A call of the batch needs more gas than its limit', 'needs-more-gas');
  }
  return limit;
}

const BlockSchema = v.object({ baseFeePerGas: v.nullish(QuantitySchema) });

/**
 * Throws when the approved price is below what blocks take now: the call would hold up the account, and run much
 * later.
 */
export async function checkCallPrice(
  { gasPrice, maxFeePerGas }: Pick<CallCost, 'gasPrice' | 'maxFeePerGas'>,
  { messenger, networkClientId }: { messenger: TransactionControllerMessenger; networkClientId: string },
): Promise<void> {
  const maximum = maxFeePerGas ?? gasPrice;
  if (!maximum) return;
  const { baseFeePerGas } = await rpcRequest({
    messenger,
    networkClientId,
    method: 'eth_getBlockByNumber',
    params: ['latest', false],
    schema: BlockSchema,
  });
  if (BigInt(baseFeePerGas ?? 0) > BigInt(maximum)) {
    throw new BatchStoppedError('The price of gas has risen above the approved maximum', 'price-rose');
  }
}
