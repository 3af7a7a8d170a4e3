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

/** Sets the fees from the estimates of a level, in the fields that the transaction's type uses. */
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

/** Stores new estimates on a record. Its fees change only if automatic updates are allowed and it has a fee level. */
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
