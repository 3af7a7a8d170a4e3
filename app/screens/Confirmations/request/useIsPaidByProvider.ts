import { useContext } from 'react';
import { useSelector } from 'react-redux';
import { selectIsPaidByProvider } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';
import { ConfirmationContext } from '../ConfirmationContext';
import { useTransactionMetadataRequest } from './useTransactionMetadataRequest';

/** Whether another service carries the transaction out. Its fee and its trial run then say nothing to the user. */
export function useIsPaidByProvider(): boolean {
  const transaction = useTransactionMetadataRequest();
  const view = useContext(ConfirmationContext)?.view;
  const isPaid = useSelector((state: RootState) => selectIsPaidByProvider(state, transaction?.id));
  return isPaid || (transaction !== undefined && view?.isSentByOthers?.(transaction) === true);
}
