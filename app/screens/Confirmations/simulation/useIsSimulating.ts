import { useSelector } from 'react-redux';
import { selectUseTransactionSimulations } from '~/selectors/transactionSimulations';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';

export function useIsSimulating(): boolean {
  const transaction = useTransactionMetadataRequest();
  return useSelector(selectUseTransactionSimulations) && transaction !== undefined && !transaction.simulationData;
}
