import { GasEstimateType } from '@nembra/gas-fee-controller';
import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { TransactionPayAmount, TransactionPayControllerMessenger } from '../types';
import { getNetworkClientId } from '../utils/rpc';
import { computeTokenAmounts, getTokenFiatRate } from '../utils/tokens';

const GWEI = 9;
const NATIVE_DECIMALS = 18;
const NO_RATE = { fiatRate: '0', usdRate: '0' };

/** In wei, as decimal text. */
export type GasPrices = {
  /** What a block takes now. */
  expected: string;
  maxFeePerGas: string;
  /** Absent where the chain has one price only. */
  maxPriorityFeePerGas?: string;
};

/** What the wallet itself would offer on the chain. */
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

/** Gas in the chain's coin, as expected or at its worst. */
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
