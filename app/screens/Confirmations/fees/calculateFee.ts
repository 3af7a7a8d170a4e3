import type { Hex } from '@nembra/primitives';
import {
  type GasFeeEstimateLevel,
  type GasFeeEstimates,
  GasFeeEstimateType,
  type TransactionParams,
} from '@nembra/transaction-controller';

export type GasPrices = Pick<TransactionParams, 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas'>;

export type FeeInput = GasPrices & {
  gas?: Hex;
  /** The probable gas usage; the gas limit is higher. */
  expectedGas?: Hex;
  layer1GasFee?: Hex;
  baseFeeWei?: bigint;
};

/** The probable and the highest possible fee of a transaction. */
export function calculateFee(input: FeeInput): { estimatedFeeWei: bigint; maxFeeWei: bigint } {
  const { baseFeeWei, maxFeePerGas } = input;
  const gasLimit = BigInt(input.gas ?? 0);
  const highestPriceWei = BigInt(maxFeePerGas ?? input.gasPrice ?? 0);
  const priceWei =
    maxFeePerGas && baseFeeWei !== undefined
      ? least(highestPriceWei, baseFeeWei + BigInt(input.maxPriorityFeePerGas ?? 0))
      : highestPriceWei;
  const layer1Wei = BigInt(input.layer1GasFee ?? 0);
  return {
    estimatedFeeWei: least(gasLimit, BigInt(input.expectedGas ?? gasLimit)) * priceWei + layer1Wei,
    maxFeeWei: gasLimit * highestPriceWei + layer1Wei,
  };
}

/** The prices for a fee level: either one gas price, or a maximum fee and a tip. */
export function getPricesOfLevel(
  estimates: GasFeeEstimates,
  level: GasFeeEstimateLevel,
  isFeeMarket: boolean,
): GasPrices {
  if (estimates.type === GasFeeEstimateType.FeeMarket) {
    return isFeeMarket ? estimates[level] : { gasPrice: estimates[level].maxFeePerGas };
  }
  const gasPrice = estimates.type === GasFeeEstimateType.Legacy ? estimates[level] : estimates.gasPrice;
  return isFeeMarket ? { maxFeePerGas: gasPrice, maxPriorityFeePerGas: gasPrice } : { gasPrice };
}

export const least = (one: bigint, other: bigint) => (one < other ? one : other);
