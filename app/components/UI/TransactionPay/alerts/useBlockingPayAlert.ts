import { useSelector } from 'react-redux';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectTransactionPayDataById } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';
import { isAmountStale } from '../state/isAmountStale';
import { useTransactionPayAlerts } from './useTransactionPayAlerts';

/** For screens that confirm a payment by themselves: why it cannot be made, and whether that is still being found out. */
export function useBlockingPayAlert(): { blockingAlertMessage?: string; isSettling: boolean } {
  const transactionId = useTransactionMetadataRequest()?.id;
  const data = useSelector((state: RootState) => selectTransactionPayDataById(state, transactionId));
  const message = useTransactionPayAlerts().find(({ isBlocking }) => isBlocking)?.message;
  return {
    blockingAlertMessage: typeof message === 'string' ? message : undefined,
    isSettling: data !== undefined && (data.isLoading || isAmountStale(data)),
  };
}
