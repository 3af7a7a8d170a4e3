import { ERC20_DEFAULT_DECIMALS } from '~/constants/tokens';
import { updateEditableParams } from '~/util/transaction-controller';
import { updateApprovalAmount } from '~/util/transactions';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { screenEditedTransaction } from './screenEditedTransaction';
import { useApproveTransactionData } from './useApproveTransactionData';
import { withPoint } from './validateSpendingCap';

export function useApproveTransactionActions() {
  const transaction = useTransactionMetadataRequest();
  const decimals = useApproveTransactionData()?.asset.decimals ?? ERC20_DEFAULT_DECIMALS;
  return {
    /** Writes the limit that was typed, in whole tokens, into the waiting transaction. */
    async onSpendingCapUpdate(typed: string): Promise<void> {
      if (!transaction?.txParams.data) return;
      const data = updateApprovalAmount(transaction.txParams.data, withPoint(typed), decimals);
      if (data === transaction.txParams.data) return;
      screenEditedTransaction(await updateEditableParams(transaction.id, { data }));
    },
  };
}
