import type { GasFeePreference } from '@nembra/preferences-controller';
import { type Hex, toHex } from '@nembra/primitives';
import { GasFeeEstimateLevel, gweiDecimalToWeiHex, type TransactionBatchMeta } from '@nembra/transaction-controller';
import { type FeeInput, type GasPrices, getPricesOfLevel } from './calculateFee';

/**
 * The calls of a batch are signed unseen, each with the prices that it names, else with those that the user has saved.
 * All are counted at the dearest of these, so that a site cannot hide a fee in one of them.
 */
export function getBatchFeeInput(
  batch: Pick<TransactionBatchMeta, 'gas' | 'gasFeeEstimates' | 'transactions'>,
  saved: GasFeePreference | undefined,
  isFeeMarket: boolean,
): FeeInput {
  const calls = batch.transactions.map(({ params }) => params);
  const prices: GasPrices[] = [getUsualPrices(batch, saved, isFeeMarket), ...calls];
  const highestPrice = highest(prices.map(({ gasPrice, maxFeePerGas }) => maxFeePerGas ?? gasPrice));
  const highestTip = highest(prices.map((price) => price.maxPriorityFeePerGas ?? price.maxFeePerGas ?? price.gasPrice));
  return {
    ...(isFeeMarket ? { maxFeePerGas: highestPrice, maxPriorityFeePerGas: highestTip } : { gasPrice: highestPrice }),
    gas: toHex(calls.reduce((sum, { gas }) => sum + BigInt(gas ?? 0), BigInt(batch.gas ?? 0))),
    expectedGas: batch.gas,
  };
}

function getUsualPrices(
  { gasFeeEstimates }: Pick<TransactionBatchMeta, 'gasFeeEstimates'>,
  { gasPrice, maxBaseFee, priorityFee, userFeeLevel }: Partial<GasFeePreference> = {},
  isFeeMarket: boolean,
): GasPrices {
  if (gasPrice) return { gasPrice: gweiDecimalToWeiHex(gasPrice) };
  if (maxBaseFee && priorityFee) {
    return { maxFeePerGas: gweiDecimalToWeiHex(maxBaseFee), maxPriorityFeePerGas: gweiDecimalToWeiHex(priorityFee) };
  }
  const level = Object.values(GasFeeEstimateLevel).find((candidate) => candidate === userFeeLevel);
  return gasFeeEstimates ? getPricesOfLevel(gasFeeEstimates, level ?? GasFeeEstimateLevel.Medium, isFeeMarket) : {};
}

function highest(amounts: (Hex | undefined)[]): Hex {
  let most = 0n;
  for (const amount of amounts) if (BigInt(amount ?? 0) > most) most = BigInt(amount ?? 0);
  return toHex(most);
}
