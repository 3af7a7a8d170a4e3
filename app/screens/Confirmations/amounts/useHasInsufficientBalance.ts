import { useFeeCalculations, useFeeCalculationsTransactionBatch } from '../fees/useFeeCalculations';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { useTransactionBatchesMetadata, useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { useAccountNativeBalance } from './useAccountNativeBalance';

/** Whether the account lacks the coins for the value and the highest fee, which is what a node demands. */
export function useHasInsufficientBalance({
  ignoreGasFeeToken = false,
}: {
  /** As if the coin were to pay the fee. */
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
  // A balance that could not be read is not an empty one.
  return { hasInsufficientBalance: isKnown && !isLoading && missingWei > 0n, missingWei, valueWei };
}
