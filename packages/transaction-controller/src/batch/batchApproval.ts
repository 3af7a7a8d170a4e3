import { ApprovalType, type Hex, ORIGIN_NEMBRA, toHex } from '@nembra/primitives';
import { simulateGasBatch } from '../gas/estimateGas';
import { DefaultGasFeeFlow } from '../gas/gasFeeFlows';
import type { TransactionControllerMessenger } from '../messenger';
import { getBalanceChanges } from '../simulation/getBalanceChanges';
import type { CallCost, TransactionBatchMeta, TransactionMeta } from '../types';
import { projectLogger } from '../utils/log';
import { getChainId } from '../utils/network';
import { createDraft } from './createDraft';
import type { ApprovalResult, BatchContext } from './types';

/**
 * Stores what the approval screen shows of a batch whose calls are sent one by one: the calls, their simulated effect
 * and their fees.
 */
export async function prepareApprovalData(batchId: Hex, context: BatchContext): Promise<TransactionBatchMeta> {
  const { getSimulationConfig, isSimulationEnabled, messenger, request, updateBatches } = context;
  const { from, isInternal, networkClientId, origin, transactions } = request;
  if (!isSimulationEnabled()) throw new Error('Cannot create transaction batch as simulation not supported');
  projectLogger('Preparing approval data for batch');
  const chainId = getChainId({ messenger, networkClientId });
  const [first, ...laterCalls] = transactions.map(({ params: { to, data, value } }) => ({ to, data, value }));
  const txParams = { ...first, from };
  const [{ gasLimits }, { simulationData }] = await Promise.all([
    simulateGasBatch({ chainId, from, getSimulationConfig, transactions }),
    getBalanceChanges({ chainId, getSimulationConfig, laterCalls, messenger, networkClientId, txParams }),
  ]);
  const callCosts = await Promise.all(
    transactions.map(({ params, type }, index) =>
      priceCall({ ...createDraft({ ...params, gas: params.gas ?? gasLimits[index] }, context), type }, context),
    ),
  );
  const gas = toHex(callCosts.reduce((sum, cost) => sum + BigInt(cost.gas), 0n));

  const batch: TransactionBatchMeta = {
    id: batchId,
    callCosts,
    chainId,
    from,
    gas,
    isInternal,
    networkClientId,
    origin,
    simulationData,
    transactions,
  };
  const transactionMeta = createDraft({ gas }, context);
  const gasFeeControllerData = await context.getGasFeeEstimates({ networkClientId });
  const { estimates } = await new DefaultGasFeeFlow().getGasFees({ gasFeeControllerData, messenger, transactionMeta });
  const batchMeta = { ...batch, gasFeeEstimates: estimates };
  projectLogger('Saving transaction batch metadata', batchMeta);
  updateBatches((batches) => [...batches, batchMeta]);
  return batchMeta;
}

async function priceCall(draft: TransactionMeta, { updateGasProperties }: BatchContext): Promise<CallCost> {
  await updateGasProperties(draft);
  const { gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = draft.txParams;
  return { gas: gas!, gasPrice, maxFeePerGas, maxPriorityFeePerGas, layer1GasFee: draft.layer1GasFee };
}

export async function requestApproval(
  { id, origin }: TransactionBatchMeta,
  messenger: TransactionControllerMessenger,
): Promise<ApprovalResult> {
  projectLogger('Requesting approval for transaction batch', id);
  const request = {
    id,
    origin: origin ?? ORIGIN_NEMBRA,
    requestData: { txBatchId: id },
    expectsResult: true,
    type: ApprovalType.TransactionBatch,
  };
  return (await messenger.call('ApprovalController:addRequest', request, true)) as ApprovalResult;
}
