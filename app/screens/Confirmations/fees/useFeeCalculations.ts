import { type Hex, toHex } from '@nembra/primitives';
import type { TransactionBatchMeta, TransactionMeta } from '@nembra/transaction-controller';
import { useNativeCurrency } from '../amounts/useNativeCurrency';
import { calculateFee, type FeeInput } from './calculateFee';
import { useGasFeeEstimates } from './useGasFeeEstimates';

export type FeeCalculations = {
  estimatedFeeWei: bigint;
  maxFeeWei: bigint;
  preciseNativeFeeInHex: Hex;
  estimatedFeeNative: string;
  maxFeeNative: string;
  /** Undefined without a price, and on a test network. */
  estimatedFeeFiat?: string;
  maxFeeFiat?: string;
};

/** The fee of a transaction. To preview other prices, pass a copy with those prices. */
export function useFeeCalculations(transaction: TransactionMeta | undefined): FeeCalculations {
  return useFee(transaction, {
    ...transaction?.txParams,
    expectedGas: transaction?.gasUsed ?? transaction?.gasLimitNoBuffer,
    layer1GasFee: transaction?.layer1GasFee,
  });
}

/** The total fee of a batch whose calls are sent one by one. */
export function useFeeCalculationsTransactionBatch(batch: TransactionBatchMeta | undefined): FeeCalculations {
  return useFee(batch, ...(batch?.callCosts ?? []));
}

function useFee(
  network: { chainId: Hex; networkClientId: string } | undefined,
  ...inputs: FeeInput[]
): FeeCalculations {
  const { baseFeeWei } = useGasFeeEstimates(network?.networkClientId);
  const { toShortText, toFiatText } = useNativeCurrency(network?.chainId);
  const fees = inputs.map((input) => calculateFee({ ...input, baseFeeWei }));
  const estimatedFeeWei = fees.reduce((sum, fee) => sum + fee.estimatedFeeWei, 0n);
  const maxFeeWei = fees.reduce((sum, fee) => sum + fee.maxFeeWei, 0n);
  return {
    estimatedFeeWei,
    maxFeeWei,
    preciseNativeFeeInHex: toHex(estimatedFeeWei),
    estimatedFeeNative: toShortText(estimatedFeeWei),
    maxFeeNative: toShortText(maxFeeWei),
    estimatedFeeFiat: toFiatText(estimatedFeeWei),
    maxFeeFiat: toFiatText(maxFeeWei),
  };
}
