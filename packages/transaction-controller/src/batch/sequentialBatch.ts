import { type Hex, rpcErrors } from '@nembra/primitives';
import { simulateGasBatch } from '../gas/estimateGas';
import {
  type AddTransactionResult,
  type BatchCall,
  type PublishHook,
  type PublishHookResult,
  TransactionStatus,
} from '../types';
import { createBatchId } from '../utils/createId';
import { messageOf } from '../utils/errors';
import { projectLogger } from '../utils/log';
import { getChainId } from '../utils/network';
import { prepareApprovalData, requestApproval } from './batchApproval';
import type { ApprovalResult, BatchContext, PublishBatchHook, SignedBatchCall } from './types';
import { waitForTransactionStatus } from './waitForTransactionStatus';

/** Runs the calls as transactions of their own: together through the hook, or one after the other. */
export async function addTransactionBatchWithHook(context: BatchContext): Promise<{ batchId: Hex }> {
  const { messenger, publishBatchHook, request, updateBatches } = context;
  const { disableHook, disableSequential, requireApproval = true } = request;
  const hook = disableHook ? undefined : publishBatchHook;
  if (!hook && disableSequential) throw rpcErrors.internal('No way is left to publish the batch');

  const batchId = request.batchId ?? createBatchId();
  let approval: ApprovalResult;
  try {
    if (requireApproval) approval = await requestApproval(await prepareApprovalData(batchId, context), messenger);
    if (hook) await publishTogether({ batchId, context, hook });
    else await publishOneByOne({ batchId, context });
    approval?.resultCallbacks?.success();
    return { batchId };
  } catch (error) {
    projectLogger('Publishing the batch failed', error);
    approval?.resultCallbacks?.error(error instanceof Error ? error : new Error(messageOf(error)));
    throw error;
  } finally {
    updateBatches((batches) => batches.filter(({ id }) => id !== batchId));
  }
}

type BatchPart = { batchId: Hex; context: BatchContext };

/** Each call waits for the one before it to be confirmed: it may need it, and must not go out if that one failed. */
async function publishOneByOne({ batchId, context }: BatchPart): Promise<void> {
  for (const call of context.request.transactions) {
    const { existingTransaction } = call;
    // That one waits for its signal, and then publishes itself.
    existingTransaction?.onPublish?.({});
    const id = existingTransaction?.id ?? (await addAndPublish({ batchId, call, context }));
    await waitForCall(id, context);
  }
}

/** A call that the user has sped up is dropped itself, and has run all the same. */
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

async function addAndPublish(part: BatchPart & { call: BatchCall }): Promise<string> {
  const { transactionMeta, result } = await addBatchCall(part);
  await result;
  return transactionMeta.id;
}

function addBatchCall({
  batchId,
  call: { params, type, assetsFiatValues },
  context: { addTransaction, request },
  publishHook,
}: BatchPart & { call: BatchCall; publishHook?: PublishHook }): Promise<AddTransactionResult> {
  const { from, isInternal, networkClientId, origin } = request;
  return addTransaction(
    { ...params, from },
    { assetsFiatValues, batchId, isInternal, networkClientId, origin, publishHook, requireApproval: false, type },
  );
}

/** A signed call that waits to be told how it was published: with a hash, or without one to send itself. */
type WaitingCall = SignedBatchCall & {
  publish(result: PublishHookResult): Promise<unknown>;
  refuse(error: unknown): void;
};

/** Signs every call, with nonces in a row, before any is published. */
async function publishTogether({ batchId, context, hook }: BatchPart & { hook: PublishBatchHook }): Promise<void> {
  const { getSimulationConfig, messenger, request } = context;
  const { disableSequential, from, networkClientId, transactions } = request;
  const chainId = getChainId({ messenger, networkClientId });
  // A call that needs an earlier one cannot be estimated by itself.
  const { gasLimits } = await simulateGasBatch({ chainId, from, getSimulationConfig, transactions });
  const waiting: WaitingCall[] = [];
  try {
    for (const [index, call] of transactions.entries()) {
      const params = { ...call.params, gas: call.params.gas ?? gasLimits[index] };
      waiting.push(await signBatchCall({ batchId, call: { ...call, params }, context }));
    }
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
    for (const { id, publish } of waiting) {
      await publish(undefined);
      await waitForCall(id, context);
    }
  } catch (error) {
    for (const { refuse } of waiting) refuse(error);
    throw error;
  }
}

async function signBatchCall({ batchId, call, context }: BatchPart & { call: BatchCall }): Promise<WaitingCall> {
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
    // A call that cannot be signed never comes to its hook.
    addBatchCall({ batchId, call, context, publishHook })
      .then(({ result }) => {
        outcome = result;
        return result;
      })
      .catch(reject);
  });
}
