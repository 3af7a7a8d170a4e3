import { type NestedTransaction, unfoldCall } from '@nembra/transaction-controller';
import { useTransactionBatchesMetadata, useTransactionMetadataRequest } from './useTransactionMetadataRequest';

type RequestedCall = Pick<NestedTransaction, 'to' | 'data' | 'value'>;

/** All calls in the request, including the steps of a batch and the calls inside a `multicall`. */
export function useRequestedCalls(): RequestedCall[] {
  const transaction = useTransactionMetadataRequest();
  const batch = useTransactionBatchesMetadata();
  const ofTransaction = transaction?.nestedTransactions ?? (transaction ? [transaction.txParams] : []);
  const steps: RequestedCall[] = batch ? batch.transactions.map(({ params }) => params) : ofTransaction;
  return steps.flatMap((step) => unfoldCall(step));
}
