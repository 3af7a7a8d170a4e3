import { wait } from '@nembra/controller-host';
import { type Hex, rpcErrors } from '@nembra/primitives';
import { simulateGasBatch } from '../gas/estimateGas';
import {
  type AddTransactionResult,
  type BatchCall,
  type BatchStep,
  type CallCost,
  type PublishHook,
  type PublishHookResult,
  TransactionStatus,
  TransactionType,
} from '../types';
import { messageOf } from '../utils/errors';
import { projectLogger } from '../utils/log';
import { getChainId } from '../utils/network';
import { prepareApprovalData, requestApproval } from './batchApproval';
import { checkCallGas, checkCallPrice, wouldFail } from './checkCall';
import type { ApprovalResult, BatchContext, PublishBatchHook, SignedBatchCall } from './types';
import { waitForTransactionStatus } from './waitForTransactionStatus';

const CHECK_AGAIN_MS = [1_000, 2_000];

/** Runs the calls as separate transactions: together through the hook, or one after the other. */
export async function addTransactionBatchWithHook(batchId: Hex, context: BatchContext): Promise<{ batchId: Hex }> {
  const { messenger, publishBatchHook, request, stopBatch, updateBatches } = context;
  const { disableHook, disableSequential, requireApproval = true } = request;
  const hook = disableHook ? undefined : publishBatchHook;
  if (!hook && disableSequential) throw rpcErrors.internal('No way is left to publish the batch');

  let approval: ApprovalResult;
  try {
    const batch = requireApproval ? await prepareApprovalData(batchId, context) : undefined;
    if (batch) approval = await requestApproval(batch, messenger);
    const count = request.transactions.length;
    const priced = request.transactions.map((call, index) => ({
      ...call,
      batchStep: { step: index + 1, count },
      cost: batch?.callCosts[index],
    }));
    const calls = hook ? await withLimits(priced, context) : priced;
    // Without a simulation, a call that depends on an earlier one can be estimated only after that one is confirmed.
    if (hook && (calls.every(hasLimit) || disableSequential)) await publishTogether({ batchId, calls, context, hook });
    else await publishOneByOne({ batchId, calls, context });
    approval?.resultCallbacks?.success();
    updateBatches((batches) => batches.filter(({ id }) => id !== batchId));
    return { batchId };
  } catch (error) {
    projectLogger('Publishing the batch failed', error);
    stopBatch(batchId, error);
    approval?.resultCallbacks?.error(error instanceof Error ? error : new Error(messageOf(error)));
    throw error;
  }
}

/** `cost` is set when the user was asked. */
type PricedCall = BatchCall & { batchStep: BatchStep; cost?: CallCost };
type Batch = { batchId: Hex; calls: PricedCall[]; context: BatchContext };
type BatchPart = { batchId: Hex; call: PricedCall; context: BatchContext };

const getLimit = ({ cost, params }: PricedCall) => cost?.gas ?? params.gas;
const hasLimit = (call: PricedCall) => Boolean(call.existingTransaction ?? getLimit(call));

/** Each call waits until the previous one is confirmed: it may depend on it, and must not be sent if it failed. */
async function publishOneByOne({ batchId, calls, context }: Batch): Promise<void> {
  for (const [index, next] of calls.entries()) {
    const call = await checkInTurn(next, index, context);
    const { existingTransaction } = call;
    // An existing transaction waits for this callback, and then publishes itself.
    existingTransaction?.onPublish?.({});
    const id = existingTransaction?.id ?? (await addAndPublish({ batchId, call, context }));
    await waitForCall(id, context);
  }
}

async function checkInTurn(call: PricedCall, index: number, context: BatchContext): Promise<PricedCall> {
  if (index === 0) return checkCall(call, context);
  const checked = await checkUntilSeen(call, context);
  await context.request.checkInTurn?.(index);
  return checked;
}

/**
 * Retries the check: one of a provider's nodes may not have the previous call's block yet, and stopping would leave
 * the batch half done.
 */
async function checkUntilSeen(call: PricedCall, context: BatchContext): Promise<PricedCall> {
  for (const delayMs of CHECK_AGAIN_MS) {
    try {
      return await checkCall(call, context);
    } catch (error) {
      projectLogger('Checking a call of the batch again', error);
      await wait(delayMs);
    }
  }
  return checkCall(call, context);
}

/**
 * Checks the next call against the present state of the chain, and returns it with its limit. An existing transaction
 * had its own approval.
 */
async function checkCall(call: PricedCall, context: BatchContext): Promise<PricedCall> {
  if (call.existingTransaction) return call;
  const [gas] = await Promise.all([checkCallGas(call, getLimit(call), context), checkPrice(call, context)]);
  return { ...call, params: { ...call.params, gas } };
}

/**
 * When the user was not asked, the quote sets the maximum price. A fee has the price of its payment, which was approved
 * a moment ago.
 */
async function checkPrice(
  { cost, existingTransaction, params, type }: PricedCall,
  context: BatchContext,
): Promise<void> {
  const { messenger, request } = context;
  const { networkClientId } = request;
  if (!existingTransaction && type !== TransactionType.gasPayment)
    await checkCallPrice(cost ?? params, { messenger, networkClientId });
}

/** A call that the user has sped up ends as dropped, though its replacement ran. */
async function waitForCall(transactionId: string, context: BatchContext): Promise<void> {
  try {
    await waitForTransactionStatus(transactionId, [TransactionStatus.confirmed], context);
  } catch (error) {
    const call = context.getTransaction(transactionId);
    const replacement = call?.replacedById ? context.getTransaction(call.replacedById) : undefined;
    const isSameCall = (['to', 'data', 'value'] as const).every(
      (key) => replacement?.txParams[key] === call?.txParams[key],
    );
    if (replacement?.status !== TransactionStatus.confirmed || !isSameCall) throw error;
  }
}

async function addAndPublish(part: BatchPart): Promise<string> {
  const { transactionMeta, result } = await addBatchCall(part);
  await result;
  return transactionMeta.id;
}

function addBatchCall({
  batchId,
  call: { batchStep, cost, params, type, assetsFiatValues },
  context: { addTransaction, request },
  publishHook,
}: BatchPart & { publishHook?: PublishHook }): Promise<AddTransactionResult> {
  const { from, isInternal, networkClientId, origin, paysFor, requestId: actionId } = request;
  return addTransaction(
    { ...params, from },
    {
      actionId,
      assetsFiatValues,
      batchId,
      batchStep,
      isInternal,
      networkClientId,
      origin,
      paysFor,
      publishHook,
      requireApproval: false,
      type,
    },
    cost,
  );
}

/** A signed call that waits for the hook's result: a hash, or none when it has to publish itself. */
type WaitingCall = SignedBatchCall & {
  publish(result: PublishHookResult): Promise<unknown>;
  refuse(error: unknown): void;
};

/** Signs all calls with consecutive nonces before any is published. */
async function publishTogether({ batchId, calls, context, hook }: Batch & { hook: PublishBatchHook }): Promise<void> {
  const { disableSequential, from, networkClientId } = context.request;
  // Only the first call can be estimated alone.
  await Promise.all(calls.map((call, index) => (index === 0 ? checkCall : checkPrice)(call, context)));
  const waiting: WaitingCall[] = [];
  try {
    for (const call of calls) waiting.push(await signBatchCall({ batchId, call, context }));
    const answer = await hook({
      from,
      networkClientId,
      transactions: waiting.map(({ id, params, signedTx }) => ({ id, params, signedTx })),
    });
    if (answer) {
      await Promise.all(waiting.map(({ publish }, index) => publish(answer.results[index])));
      return;
    }
    if (disableSequential) throw rpcErrors.internal('No way is left to publish the batch');
    for (const [index, { id, publish }] of waiting.entries()) {
      await checkInTurn(calls[index]!, index, context);
      await publish(undefined);
      await waitForCall(id, context);
    }
  } catch (error) {
    for (const { refuse } of waiting) refuse(error);
    throw error;
  }
}

/** A call that depends on an earlier one cannot be estimated alone. Without a simulation the calls stay unchanged. */
async function withLimits(calls: PricedCall[], context: BatchContext): Promise<PricedCall[]> {
  const { getSimulationConfig, isSimulationEnabled, messenger, request } = context;
  if (calls.every(hasLimit) || !isSimulationEnabled()) return calls;
  const { from, networkClientId } = request;
  const chainId = getChainId({ messenger, networkClientId });
  const trial = await simulateGasBatch({ chainId, from, getSimulationConfig, transactions: calls }).catch(
    () => undefined,
  );
  if (!trial) return calls;
  if (trial.failure) throw wouldFail(trial.failure);
  return calls.map((call, index) => ({ ...call, params: { gas: trial.gasLimits[index], ...call.params } }));
}

async function signBatchCall({ batchId, call, context }: BatchPart): Promise<WaitingCall> {
  const { existingTransaction } = call;
  if (existingTransaction) {
    const existing = context.getTransaction(existingTransaction.id);
    if (!existing?.rawTx) throw new Error('Existing transaction not found');
    return {
      id: existing.id,
      params: existing.txParams,
      signedTx: existing.rawTx,
      publish: async (result) =>
        existingTransaction.onPublish?.({ transactionHash: result?.transactionHash ?? undefined }),
      refuse: () => {},
    };
  }

  return new Promise((resolve, reject) => {
    let outcome: Promise<string> | undefined;
    const publishHook: PublishHook = ({ id, txParams: params }, signedTx) =>
      new Promise((settle, refuse) => {
        const publish = (result: PublishHookResult) => {
          settle(result);
          return outcome ?? Promise.resolve();
        };
        resolve({ id, params, signedTx, publish, refuse });
      });
    // A call that fails to be signed never reaches its publish hook.
    addBatchCall({ batchId, call, context, publishHook })
      .then(({ result }) => {
        outcome = result;
        return result;
      })
      .catch(reject);
  });
}
