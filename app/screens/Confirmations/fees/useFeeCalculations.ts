import { type Hex, toHex } from '@nembra/primitives';
import type { TransactionBatchMeta, TransactionMeta } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { selectPreferences } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { useNativeCurrency } from '../amounts/useNativeCurrency';
import { calculateFee, type FeeInput } from './calculateFee';
import { getBatchFeeInput } from './getBatchFeeInput';
import { useGasFeeEstimates } from './useGasFeeEstimates';
import { useTransactionBatchSupportsEIP1559 } from './useSupportsEIP1559';

export type FeeCalculations = {
  estimatedFeeWei: bigint;
  maxFeeWei: bigint;
  preciseNativeFeeInHex: Hex;
  estimatedFeeNative: string;
  maxFeeNative: string;
  /** Absent without a price, and on a test network. */
  estimatedFeeFiat?: string;
  maxFeeFiat?: string;
};

/** The fee of a transaction. To learn what other prices would cost, hand in a copy that has them. */
export function useFeeCalculations(transaction: TransactionMeta | undefined): FeeCalculations {
  return useFee(transaction, {
    ...transaction?.txParams,
    expectedGas: transaction?.gasUsed ?? transaction?.gasLimitNoBuffer,
    layer1GasFee: transaction?.layer1GasFee,
  });
}

/** The fees of all calls of a batch that go out one by one. */
export function useFeeCalculationsTransactionBatch(batch: TransactionBatchMeta | undefined): FeeCalculations {
  const { supportsEIP1559 } = useTransactionBatchSupportsEIP1559(batch);
  const saved = useSelector(
    (state: RootState) => batch && selectPreferences(state).advancedGasFee[batch.chainId]?.[batch.from.toLowerCase()],
  );
  return useFee(batch, batch ? getBatchFeeInput(batch, saved, supportsEIP1559) : {});
}

function useFee(network: { chainId: Hex; networkClientId: string } | undefined, input: FeeInput): FeeCalculations {
  const { baseFeeWei } = useGasFeeEstimates(network?.networkClientId);
  const { toShortText, toFiatText } = useNativeCurrency(network?.chainId);
  const { estimatedFeeWei, maxFeeWei } = calculateFee({ ...input, baseFeeWei });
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
