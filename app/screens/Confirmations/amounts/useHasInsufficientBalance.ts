import { useFeeCalculations, useFeeCalculationsTransactionBatch } from '../fees/useFeeCalculations';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { useTransactionBatchesMetadata, useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { useAccountNativeBalance } from './useAccountNativeBalance';

/** Whether the account has too few coins for the value and the highest fee, both of which a node requires. */
export function useHasInsufficientBalance({
  ignoreGasFeeToken = false,
}: {
  /** Calculates as if the fee were paid in the native coin. */
  ignoreGasFeeToken?: boolean;
} = {}): { hasInsufficientBalance: boolean; missingWei: bigint; valueWei: bigint } {
  const transaction = useTransactionMetadataRequest();
  const batch = useTransactionBatchesMetadata();
  const { chainId, from } = useConfirmationRequest();
  const { balanceWeiInHex, isKnown, isLoading } = useAccountNativeBalance(
    chainId,
    transaction || batch ? from : undefined,
  );
  const single = useFeeCalculations(transaction);
  const batched = useFeeCalculationsTransactionBatch(batch);

  const calls = batch?.transactions.map(({ params }) => params) ??
    transaction?.nestedTransactions ?? [transaction?.txParams];
  const valueWei = calls.reduce((sum, call) => sum + BigInt(call?.value ?? 0), 0n);
  const isPaidOtherwise = transaction?.isGasFeeSponsored || (!ignoreGasFeeToken && transaction?.selectedGasFeeToken);
  const feeWei = isPaidOtherwise ? 0n : (batch ? batched : single).maxFeeWei;
  const missingWei = valueWei + feeWei - BigInt(balanceWeiInHex);
  // A balance that could not be read is not treated as zero.
  return { hasInsufficientBalance: isKnown && !isLoading && missingWei > 0n, missingWei, valueWei };
}
