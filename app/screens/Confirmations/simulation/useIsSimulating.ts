import { useSelector } from 'react-redux';
import { selectUseTransactionSimulations } from '~/selectors/transactionSimulations';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';

/** Whether the trial run of the transaction has yet to answer, with changes or with its failure. */
export function useIsSimulating(): boolean {
  const transaction = useTransactionMetadataRequest();
  return useSelector(selectUseTransactionSimulations) && transaction !== undefined && !transaction.simulationData;
}
