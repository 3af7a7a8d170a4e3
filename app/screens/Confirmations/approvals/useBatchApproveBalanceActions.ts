/*
 * Replaces the limit encoded in one call of a batch. The hook takes the current transaction,
 * rewrites the chosen call, waits for the rebuilt batch data, and hands the transaction with that
 * data on for screening.
 */
import { ERC20_DEFAULT_DECIMALS } from '~/constants/tokens';
import { updateAtomicBatchData } from '~/util/transaction-controller';
import { updateApprovalAmount } from '~/util/transactions';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { parseTokenDetailDecimals } from '../tokens/tokenDetails';
import { screenEditedTransaction } from './screenEditedTransaction';
import { withPoint } from './validateSpendingCap';

type BatchedApproval = { nestedTransactionIndex: number; decimals?: number | string };

export function useBatchApproveBalanceActions() {
  const transaction = useTransactionMetadataRequest();
  return {
    /** Writes another limit (in whole tokens) into one call of the batch. */
    async onApprovalAmountUpdate(
      { nestedTransactionIndex, decimals }: BatchedApproval,
      amount?: string,
    ): Promise<void> {
      const data = transaction?.nestedTransactions?.[nestedTransactionIndex]?.data;
      if (!transaction || !data) return;
      const places = parseTokenDetailDecimals(decimals) ?? ERC20_DEFAULT_DECIMALS;
      // A comma becomes a point first, and an empty amount is written as 0.
      const transactionData = updateApprovalAmount(data, withPoint(amount || '0'), places);
      // Unchanged data ends the work here, without rebuilding or screening the batch.
      if (transactionData === data) return;
      const batchData = await updateAtomicBatchData({
        transactionId: transaction.id,
        transactionData,
        transactionIndex: nestedTransactionIndex,
      });
      // `transaction` still holds the data from its render, so the new batch data is put into a
      // copy.
      screenEditedTransaction({ ...transaction, txParams: { ...transaction.txParams, data: batchData } });
    },
  };
}
