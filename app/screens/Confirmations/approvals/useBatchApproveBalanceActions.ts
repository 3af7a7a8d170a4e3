import { ERC20_DEFAULT_DECIMALS } from '~/constants/tokens';
import { validateRequest } from '~/core/SecurityAlerts';
import { updateAtomicBatchData } from '~/util/transaction-controller';
import { updateApprovalAmount } from '~/util/transactions';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { parseTokenDetailDecimals } from '../tokens/tokenDetails';
import { withPoint } from './validateSpendingCap';

type BatchedApproval = { nestedTransactionIndex: number; decimals?: number | string };

export function useBatchApproveBalanceActions() {
  const transaction = useTransactionMetadataRequest();
  return {
    /** Writes another limit, in whole tokens, into one call of the batch. */
    async onApprovalAmountUpdate(
      { nestedTransactionIndex, decimals }: BatchedApproval,
      amount?: string,
    ): Promise<void> {
      const data = transaction?.nestedTransactions?.[nestedTransactionIndex]?.data;
      if (!transaction || !data) return;
      const places = parseTokenDetailDecimals(decimals) ?? ERC20_DEFAULT_DECIMALS;
      const transactionData = updateApprovalAmount(data, withPoint(amount || '0'), places);
      if (transactionData === data) return;
      const { id, origin } = transaction;
      const batchData = await updateAtomicBatchData({
        transactionId: id,
        transactionData,
        transactionIndex: nestedTransactionIndex,
      });
      // The verdict has gone with the old data, and a lower limit for a thief is still one for a thief.
      const txParams = { ...transaction.txParams, data: batchData };
      void validateRequest(
        { id, jsonrpc: '2.0', method: 'eth_sendTransaction', origin, params: [txParams] },
        { transactionMeta: { ...transaction, txParams } },
      );
    },
  };
}
