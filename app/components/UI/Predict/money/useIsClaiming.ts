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

/** Whether a claim of the selected account is on its way: until it ends, another would claim the same. */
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
