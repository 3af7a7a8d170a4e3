import { useContext } from 'react';
import { isDappOrigin } from '~/util/origins';
import { ConfirmationContext } from '../ConfirmationContext';
import { useTransactionMetadataRequest } from './useTransactionMetadataRequest';

/**
 * Whether the wallet built the batch itself, for a view that describes its overall effect without listing the steps.
 */
export function useIsOwnBatch(): boolean {
  const transaction = useTransactionMetadataRequest();
  const view = useContext(ConfirmationContext)?.view;
  return view?.showsOwnBatches === true && !isDappOrigin(transaction?.origin);
}
