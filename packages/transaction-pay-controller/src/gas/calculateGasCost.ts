import { GasEstimateType } from '@nembra/gas-fee-controller';
import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { TransactionPayAmount, TransactionPayControllerMessenger } from '../types';
import { getNetworkClientId } from '../utils/rpc';
import { computeTokenAmounts, getTokenFiatRate } from '../utils/tokens';

const GWEI = 9;
const NATIVE_DECIMALS = 18;
const NO_RATE = { fiatRate: '0', usdRate: '0' };

/** In wei, as a decimal string. */
export type GasPrices = {
  /** What the next block is expected to charge. */
  expected: string;
  maxFeePerGas: string;
  /** Absent on chains with a single gas price. */
  maxPriorityFeePerGas?: string;
};

/** The gas prices that the wallet itself would offer on the chain. */
export async function getGasPrices(messenger: TransactionPayControllerMessenger, chainId: Hex): Promise<GasPrices> {
  const networkClientId = getNetworkClientId(messenger, chainId);
  const data = await messenger.call('GasFeeController:fetchGasFeeEstimates', { networkClientId });
  const toWei = (gwei: BigNumber.Value) =>
    new BigNumber(gwei).shiftedBy(GWEI).integerValue(BigNumber.ROUND_CEIL).toFixed();
  if (data.gasEstimateType !== GasEstimateType.FeeMarket) {
    const { gasFeeEstimates: prices } = data;
    const price = toWei('gasPrice' in prices ? prices.gasPrice : prices.medium);
    return { expected: price, maxFeePerGas: price };
  }
  const { estimatedBaseFee, medium } = data.gasFeeEstimates;
  return {
    expected: toWei(new BigNumber(estimatedBaseFee).plus(medium.suggestedMaxPriorityFeePerGas)),
    maxFeePerGas: toWei(medium.suggestedMaxFeePerGas),
    maxPriorityFeePerGas: toWei(medium.suggestedMaxPriorityFeePerGas),
  };
}

/** The gas cost in the chain's coin, expected or at most. */
export function calculateGasCost({
  chainId,
  gas,
  isMax = false,
  layer1Wei = 0n,
  messenger,
  prices,
}: {
  chainId: Hex;
  gas: number;
  isMax?: boolean;
  layer1Wei?: bigint;
  messenger: TransactionPayControllerMessenger;
  prices: GasPrices;
}): TransactionPayAmount {
  const wei = BigInt(gas) * BigInt(isMax ? prices.maxFeePerGas : prices.expected) + layer1Wei;
  const rate = getTokenFiatRate(messenger, ZERO_ADDRESS, chainId) ?? NO_RATE;
  return computeTokenAmounts(wei.toString(), NATIVE_DECIMALS, rate);
}
