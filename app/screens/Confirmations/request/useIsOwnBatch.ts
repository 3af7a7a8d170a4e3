import { useContext } from 'react';
import { isDappOrigin } from '~/util/origins';
import { ConfirmationContext } from '../ConfirmationContext';
import { useTransactionMetadataRequest } from './useTransactionMetadataRequest';

/** Whether the wallet has made the calls itself, for a view that tells what they do together. It lists no steps. */
export function useIsOwnBatch(): boolean {
  const transaction = useTransactionMetadataRequest();
  const view = useContext(ConfirmationContext)?.view;
  return view?.showsOwnBatches === true && !isDappOrigin(transaction?.origin);
}
