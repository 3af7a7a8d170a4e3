import { useSelector } from 'react-redux';
import { selectUseTransactionSimulations } from '~/selectors/transactionSimulations';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { isRecognizedPermit } from './permits';
import { getSignedDeal } from './signedDeals';

/** Whether the screen describes the effects of a signature. It always does if the signed fields say them. */
export function useTypedSignSimulationEnabled(): boolean {
  const isDecodingAllowed = useSelector(selectUseTransactionSimulations);
  const request = useSignatureRequest();
  return isRecognizedPermit(request) || getSignedDeal(request) !== undefined || isDecodingAllowed;
}
