import { isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectTransactions } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';

export function useBatchAuthorizationRequests(address: string, chainId: string) {
  const hasPendingRequests = useSelector((state: RootState) =>
    selectAuthorizations(state, address).some(
      (transaction) => transaction.chainId === chainId && transaction.status === TransactionStatus.submitted,
    ),
  );
  return useMemo(() => ({ hasPendingRequests }), [hasPendingRequests]);
}

export function selectAuthorizations(state: RootState, address: string): TransactionMeta[] {
  return selectTransactions(state).filter(
    ({ txParams }) => isSameHex(txParams.from, address) && txParams.authorizationList?.length,
  );
}
