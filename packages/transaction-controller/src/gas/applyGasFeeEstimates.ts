import {
  type GasFeeEstimateLevel,
  type GasFeeEstimates,
  GasFeeEstimateType,
  GasFeeEstimateLevel as Levels,
  type TransactionMeta,
  type TransactionParams,
} from '../types';

export function isGasFeeEstimateLevel(level: string | undefined): level is GasFeeEstimateLevel {
  return (Object.values(Levels) as (string | undefined)[]).includes(level);
}

/** Puts the estimates of a level into the fees, in the form that the transaction has. */
export function applyGasFeeEstimates(
  txParams: TransactionParams,
  estimates: GasFeeEstimates,
  level: GasFeeEstimateLevel,
): void {
  const isFeeMarket = txParams.gasPrice === undefined;
  const { maxFeePerGas, maxPriorityFeePerGas } = toFees(estimates, level);
  if (isFeeMarket) Object.assign(txParams, { maxFeePerGas, maxPriorityFeePerGas });
  else txParams.gasPrice = maxFeePerGas;
}

function toFees(estimates: GasFeeEstimates, level: GasFeeEstimateLevel) {
  if (estimates.type === GasFeeEstimateType.FeeMarket) return estimates[level];
  const gasPrice = estimates.type === GasFeeEstimateType.Legacy ? estimates[level] : estimates.gasPrice;
  return { maxFeePerGas: gasPrice, maxPriorityFeePerGas: gasPrice };
}

type FeeFields = Pick<TransactionMeta, 'gasFeeEstimates' | 'gasFeeEstimatesLoaded' | 'layer1GasFee'>;

/** Notes new estimates on a record. Its fees follow them only when it may change by itself and has a level. */
export function updateTransactionGasEstimates(
  transaction: TransactionMeta,
  { gasFeeEstimates, gasFeeEstimatesLoaded, layer1GasFee }: FeeFields,
  isAutomaticUpdateEnabled: boolean,
): void {
  const { userFeeLevel } = transaction;
  if (gasFeeEstimates && isAutomaticUpdateEnabled && isGasFeeEstimateLevel(userFeeLevel)) {
    applyGasFeeEstimates(transaction.txParams, gasFeeEstimates, userFeeLevel);
  }
  if (gasFeeEstimates) transaction.gasFeeEstimates = gasFeeEstimates;
  if (gasFeeEstimatesLoaded !== undefined) transaction.gasFeeEstimatesLoaded = gasFeeEstimatesLoaded;
  if (layer1GasFee) transaction.layer1GasFee = layer1GasFee;
}
