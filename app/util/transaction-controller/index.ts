import type { NetworkClientId } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import {
  type AccountAddressRelationshipRequest,
  type AddTransactionResult,
  type EditableParams,
  GasFeeEstimateType,
  type GasFeeValues,
  type MethodData,
  type ReplacementGasValues,
  type TransactionBatchRequest,
  TransactionEnvelopeType,
  type TransactionMeta,
  type TransactionParams,
} from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { addTempoTransaction } from './addTempoTransaction';
import { type AddOptions, isTempoChain, type TempoTransactionParams } from './tempo';

export { accountSupports7702 } from './accountSupports7702';
export type { AddOptions, TempoTransactionParams } from './tempo';

const getController = () => EngineHolder.context.TransactionController;

/** Without an address, the fee is paid in the native coin. */
export function updateSelectedGasFeeToken(transactionId: string, tokenAddress: Hex | undefined): void {
  getController().updateSelectedGasFeeToken(transactionId, tokenAddress);
}

export async function addTransaction(
  transaction: TransactionParams | TempoTransactionParams,
  options: AddOptions,
): Promise<AddTransactionResult> {
  const chainId = getChainIdFromNetworkClientId(options.networkClientId);
  if (chainId && isTempoChain(chainId)) return addTempoTransaction({ transaction, options, chainId });
  // On other networks the controller rejects Tempo's own transaction type.
  return getController().addTransaction(transaction as TransactionParams, options);
}

export function getChainIdFromNetworkClientId(networkClientId: NetworkClientId): Hex | undefined {
  try {
    const { NetworkController } = EngineHolder.context;
    return NetworkController.getNetworkConfigurationByNetworkClientId(networkClientId)?.chainId;
  } catch {
    AppLogger.log('Unable to get chain id from neworkClientId', networkClientId);
    return undefined;
  }
}

export function addTransactionBatch(request: TransactionBatchRequest): Promise<{ batchId: Hex }> {
  return getController().addTransactionBatch(request);
}

export function speedUpTransaction(transactionId: string, gasValues?: ReplacementGasValues): Promise<void> {
  return getController().speedUpTransaction(transactionId, gasValues);
}

export function getPreviousGasFromController(transactionId: string): TransactionMeta['previousGas'] {
  return findTransaction(transactionId)?.previousGas;
}

export function updatePreviousGasParams(
  transactionId: string,
  previousGas: NonNullable<TransactionMeta['previousGas']>,
): TransactionMeta {
  return getController().updatePreviousGasParams(transactionId, previousGas);
}

/** Sets the fees that the user has chosen, in the form of the transaction's envelope type. */
export function updateTransactionGasFees(transactionId: string, values: GasFeeValues): TransactionMeta {
  const newParams = { ...values };
  sanitizeTransactionParamsGasValues(transactionId, newParams);
  return getController().updateTransactionGasFees(transactionId, newParams);
}

export function updateEditableParams(transactionId: string, params: EditableParams): Promise<TransactionMeta> {
  return getController().updateEditableParams(transactionId, params);
}

export function updateAtomicBatchData(request: {
  transactionId: string;
  transactionData: Hex;
  transactionIndex: number;
}): Promise<Hex> {
  return getController().updateAtomicBatchData(request);
}

export function handleMethodData(
  fourBytePrefix: string,
  networkClientId: NetworkClientId,
): Promise<MethodData | undefined> {
  return getController().handleMethodData(fourBytePrefix as Hex, networkClientId);
}

type GasParams = Partial<Pick<TransactionParams, 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas' | 'type'>>;

/**
 * Changes `newParams` in place to fit the stored transaction's envelope type: a gas price, or a maximum and a priority
 * fee.
 */
export function sanitizeTransactionParamsGasValues(transactionId: string, newParams: GasParams | undefined): void {
  const transaction = findTransaction(transactionId);
  if (!transaction || !newParams) return;
  const { gasFeeEstimates, txParams } = transaction;
  if (txParams.type === TransactionEnvelopeType.legacy) {
    newParams.type = TransactionEnvelopeType.legacy;
    delete newParams.maxFeePerGas;
    delete newParams.maxPriorityFeePerGas;
  }
  if (txParams.type === TransactionEnvelopeType.feeMarket) {
    newParams.type = TransactionEnvelopeType.feeMarket;
    if (gasFeeEstimates?.type === GasFeeEstimateType.GasPrice) {
      newParams.maxFeePerGas ||= txParams.maxFeePerGas ?? gasFeeEstimates.gasPrice;
      newParams.maxPriorityFeePerGas ||= txParams.maxPriorityFeePerGas ?? gasFeeEstimates.gasPrice;
    }
    delete newParams.gasPrice;
  }
}

/** Whether the sender has never paid the address before; undefined if that is unknown. */
export async function checkFirstTimeInteraction(
  request: AccountAddressRelationshipRequest,
): Promise<boolean | undefined> {
  try {
    const { count } = getController().getAccountAddressRelationship(request);
    return count === undefined ? undefined : count === 0;
  } catch {
    return undefined;
  }
}

/** Stores details of a transfer with its transaction that its call data does not contain. */
export function noteTransferInformation(
  transactionId: string,
  transferInformation: NonNullable<TransactionMeta['transferInformation']>,
): void {
  const transaction = findTransaction(transactionId);
  if (transaction) getController().updateTransaction({ ...transaction, transferInformation }, 'Note what it transfers');
}

function findTransaction(transactionId: string): TransactionMeta | undefined {
  return getController().state.transactions.find(({ id }) => id === transactionId);
}
