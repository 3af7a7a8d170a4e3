import { useSelector } from 'react-redux';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectTransactionPayDataById } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';
import { isAmountStale } from '../state/isAmountStale';
import { useTransactionPayAlerts } from './useTransactionPayAlerts';

/**
 * For screens with their own confirm button: why the payment cannot be made, and whether that is still being checked.
 */
export function useBlockingPayAlert(): { blockingAlertMessage?: string; isSettling: boolean } {
  const transactionId = useTransactionMetadataRequest()?.id;
  const data = useSelector((state: RootState) => selectTransactionPayDataById(state, transactionId));
  const message = useTransactionPayAlerts().find(({ isBlocking }) => isBlocking)?.message;
  return {
    blockingAlertMessage: typeof message === 'string' ? message : undefined,
    isSettling: data !== undefined && (data.isLoading || isAmountStale(data)),
  };
}
