import { useContext } from 'react';
import { useSelector } from 'react-redux';
import { selectIsPaidByProvider } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';
import { ConfirmationContext } from '../ConfirmationContext';
import { useTransactionMetadataRequest } from './useTransactionMetadataRequest';

/** Whether another service executes the transaction. Its fee and simulation are then irrelevant to the user. */
export function useIsPaidByProvider(): boolean {
  const transaction = useTransactionMetadataRequest();
  const view = useContext(ConfirmationContext)?.view;
  const isPaid = useSelector((state: RootState) => selectIsPaidByProvider(state, transaction?.id));
  return isPaid || (transaction !== undefined && view?.isSentByOthers?.(transaction) === true);
}
