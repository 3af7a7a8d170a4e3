import { GasEstimateType, type GasFeeData } from '@nembra/gas-fee-controller';
import type { Hex } from '@nembra/primitives';
import {
  CANCEL_RATE,
  gweiDecimalToWeiHex,
  isEIP1559Transaction,
  SPEED_UP_RATE,
  type TransactionMeta,
  type TransactionParams,
} from '@nembra/transaction-controller';
import { toHumanEstimatedTimeRange } from '~/screens/Confirmations';
import { getGasValuesForReplacement } from '~/util/transactions';

type GasValues = Pick<TransactionParams, 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas'>;

/**
 * The fees of a replacement: the present market price, but at least a tenth more than before, as nodes require. They
 * are never written into the pending record, which keeps the published values.
 */
export function getBumpParamsForCancelSpeedup(
  { txParams }: TransactionMeta,
  isCancel: boolean,
  market: GasFeeData | undefined,
): { gasValues: GasValues; wait?: string } | undefined {
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = txParams;
  const asked = market && getMarketFees(market);
  const rate = isCancel ? CANCEL_RATE : SPEED_UP_RATE;
  const gasValues = isEIP1559Transaction(txParams)
    ? getGasValuesForReplacement(asked, { maxFeePerGas, maxPriorityFeePerGas }, rate)
    : getGasValuesForReplacement({ gasPrice: asked?.maxFeePerGas }, { gasPrice }, rate);
  return gasValues && { gasValues, wait: asked?.wait };
}

/** The highest possible fee of a transaction. */
export function getHighestFeeWei({ txParams, layer1GasFee }: TransactionMeta, gasValues: GasValues = txParams): bigint {
  const priceWei = BigInt(gasValues.maxFeePerGas ?? gasValues.gasPrice ?? 0);
  return priceWei * BigInt(txParams.gas ?? txParams.gasLimit ?? 0) + BigInt(layer1GasFee ?? 0);
}

function getMarketFees(market: GasFeeData): { maxFeePerGas: Hex; maxPriorityFeePerGas: Hex; wait?: string } {
  if (market.gasEstimateType === GasEstimateType.FeeMarket) {
    const { suggestedMaxFeePerGas, suggestedMaxPriorityFeePerGas, minWaitTimeEstimate, maxWaitTimeEstimate } =
      market.gasFeeEstimates.medium;
    return {
      maxFeePerGas: gweiDecimalToWeiHex(suggestedMaxFeePerGas),
      maxPriorityFeePerGas: gweiDecimalToWeiHex(suggestedMaxPriorityFeePerGas),
      wait: toHumanEstimatedTimeRange(minWaitTimeEstimate, maxWaitTimeEstimate),
    };
  }
  const price = gweiDecimalToWeiHex(
    market.gasEstimateType === GasEstimateType.Legacy ? market.gasFeeEstimates.medium : market.gasFeeEstimates.gasPrice,
  );
  return { maxFeePerGas: price, maxPriorityFeePerGas: price };
}
