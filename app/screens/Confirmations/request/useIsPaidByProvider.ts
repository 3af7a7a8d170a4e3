import { useContext } from 'react';
import { useSelector } from 'react-redux';
import { selectIsPaidByProvider } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';
import { ConfirmationContext } from '../ConfirmationContext';
import type { ConfirmationView } from '../tables';
import { useTransactionMetadataRequest } from './useTransactionMetadataRequest';

/** Whether another service executes the transaction. Its fee and simulation are then irrelevant to the user. */
export function useIsPaidByProvider(): boolean {
  return useIsViewPaidByProvider(useContext(ConfirmationContext)?.view);
}

/** For the screen that finds the view, and is outside its context. */
export function useIsViewPaidByProvider(view: ConfirmationView | undefined): boolean {
  const transaction = useTransactionMetadataRequest();
  const isPaid = useSelector((state: RootState) => selectIsPaidByProvider(state, transaction?.id));
  return isPaid || (transaction !== undefined && view?.isSentByOthers?.(transaction) === true);
}
