import { isSameAddress } from '@nembra/primitives';
import { hasTransactionType, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { selectTransactions } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { usePredictAddress } from '../queries/selectedAccount';

const ON_ITS_WAY: readonly TransactionStatus[] = [
  TransactionStatus.approved,
  TransactionStatus.signed,
  TransactionStatus.submitted,
];

/** Whether the selected account has a pending claim. A second one would claim the same positions. */
export function useIsClaiming(): boolean {
  const address = usePredictAddress();
  return useSelector((state: RootState) =>
    selectTransactions(state).some(
      (transaction) =>
        ON_ITS_WAY.includes(transaction.status) &&
        hasTransactionType(transaction, [TransactionType.predictClaim]) &&
        isSameAddress(transaction.txParams.from, address ?? ''),
    ),
  );
}
