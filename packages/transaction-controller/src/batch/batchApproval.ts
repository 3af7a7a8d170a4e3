import { ApprovalType, type Hex, ORIGIN_NEMBRA } from '@nembra/primitives';
import { simulateGasBatch } from '../gas/estimateGas';
import { DefaultGasFeeFlow } from '../gas/gasFeeFlows';
import type { TransactionControllerMessenger } from '../messenger';
import { getBalanceChanges } from '../simulation/getBalanceChanges';
import { type TransactionBatchMeta, type TransactionMeta, TransactionStatus } from '../types';
import { projectLogger } from '../utils/log';
import { getChainId } from '../utils/network';
import type { ApprovalResult, BatchContext } from './types';

/** Stores what the user is shown of a batch whose calls go out one by one: the calls, their effect, their gas and its price. */
export async function prepareApprovalData(batchId: Hex, context: BatchContext): Promise<TransactionBatchMeta> {
  const { getSimulationConfig, isSimulationEnabled, messenger, request, updateBatches } = context;
  const { from, isInternal, networkClientId, origin, transactions } = request;
  if (!isSimulationEnabled()) throw new Error('Cannot create transaction batch as simulation not supported');
  projectLogger('Preparing approval data for batch');
  const chainId = getChainId({ messenger, networkClientId });
  const [first, ...laterCalls] = transactions.map(({ params: { to, data, value } }) => ({ to, data, value }));
  const txParams = { ...first, from };
  const [{ totalGasLimit: gas }, { simulationData }] = await Promise.all([
    simulateGasBatch({ chainId, from, getSimulationConfig, transactions }),
    getBalanceChanges({ chainId, getSimulationConfig, laterCalls, messenger, networkClientId, txParams }),
  ]);

  const batch: TransactionBatchMeta = {
    id: batchId,
    chainId,
    from,
    gas,
    isInternal,
    networkClientId,
    origin,
    simulationData,
    transactions,
  };
  const transactionMeta: TransactionMeta = {
    id: batchId,
    chainId,
    networkClientId,
    status: TransactionStatus.unapproved,
    time: Date.now(),
    txParams: { from, gas },
  };
  const gasFeeControllerData = await context.getGasFeeEstimates({ networkClientId });
  const { estimates } = await new DefaultGasFeeFlow().getGasFees({ gasFeeControllerData, messenger, transactionMeta });
  const batchMeta = { ...batch, gasFeeEstimates: estimates };
  projectLogger('Saving transaction batch metadata', batchMeta);
  updateBatches((batches) => [...batches, batchMeta]);
  return batchMeta;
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
