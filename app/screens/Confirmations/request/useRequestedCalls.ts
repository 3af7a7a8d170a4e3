import { type NestedTransaction, unfoldCall } from '@nembra/transaction-controller';
import { useTransactionBatchesMetadata, useTransactionMetadataRequest } from './useTransactionMetadataRequest';

type RequestedCall = Pick<NestedTransaction, 'to' | 'data' | 'value'>;

/** Everything that a contract or a person is sent, also by a step of a batch and by one of many things told at once. */
export function useRequestedCalls(): RequestedCall[] {
  const transaction = useTransactionMetadataRequest();
  const batch = useTransactionBatchesMetadata();
  const ofTransaction = transaction?.nestedTransactions ?? (transaction ? [transaction.txParams] : []);
  const steps: RequestedCall[] = batch ? batch.transactions.map(({ params }) => params) : ofTransaction;
  return steps.flatMap((step) => unfoldCall(step));
}
