import { type GasFeeEstimates, GasFeeEstimateType, type TransactionParams } from '../types';

/** Beyond this multiple of the highest estimate, a higher price does not make a transaction faster. */
const FAR_ABOVE_FACTOR = 10n;

type GasPrices = Pick<TransactionParams, 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas'>;

/** Whether a transaction would pay many times more than the fastest ones. */
export function isFarAboveEstimates(
  { gasPrice, maxFeePerGas, maxPriorityFeePerGas }: GasPrices,
  estimates: GasFeeEstimates,
): boolean {
  const limit = BigInt(maxFeePerGas ?? gasPrice ?? 0);
  // A high maximum alone costs nothing: above the block's base fee, only the tip is paid.
  const tip = BigInt(maxPriorityFeePerGas ?? limit);
  return (tip < limit ? tip : limit) > getHighestPrice(estimates) * FAR_ABOVE_FACTOR;
}

function getHighestPrice(estimates: GasFeeEstimates): bigint {
  if (estimates.type === GasFeeEstimateType.FeeMarket) return BigInt(estimates.high.maxFeePerGas);
  return BigInt(estimates.type === GasFeeEstimateType.Legacy ? estimates.high : estimates.gasPrice);
}
