import { type GasFeeEstimates, GasFeeEstimateType, type TransactionParams } from '../types';

/** So many times the highest estimate, a price no longer buys any speed. */
const FAR_ABOVE_FACTOR = 10n;

type GasPrices = Pick<TransactionParams, 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas'>;

/** Whether a transaction would pay many times what the fastest ones pay. */
export function isFarAboveEstimates(
  { gasPrice, maxFeePerGas, maxPriorityFeePerGas }: GasPrices,
  estimates: GasFeeEstimates,
): boolean {
  const limit = BigInt(maxFeePerGas ?? gasPrice ?? 0);
  // A generous maximum costs nothing: the tip is what is paid above the price of the block.
  const tip = BigInt(maxPriorityFeePerGas ?? limit);
  return (tip < limit ? tip : limit) > getHighestPrice(estimates) * FAR_ABOVE_FACTOR;
}

function getHighestPrice(estimates: GasFeeEstimates): bigint {
  if (estimates.type === GasFeeEstimateType.FeeMarket) return BigInt(estimates.high.maxFeePerGas);
  return BigInt(estimates.type === GasFeeEstimateType.Legacy ? estimates.high : estimates.gasPrice);
}
