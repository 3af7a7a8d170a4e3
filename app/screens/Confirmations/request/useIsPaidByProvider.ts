import { useSelector } from 'react-redux';
import { selectIsPaidByProvider } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';
import { useTransactionMetadataRequest } from './useTransactionMetadataRequest';

/** Whether another service carries the transaction out. Its fee and its trial run then say nothing to the user. */
export function useIsPaidByProvider(): boolean {
  const id = useTransactionMetadataRequest()?.id;
  return useSelector((state: RootState) => selectIsPaidByProvider(state, id));
}
