import { useSelector } from 'react-redux';
import { selectUseTransactionSimulations } from '~/selectors/transactionSimulations';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { isRecognizedPermit } from './permits';
import { getSignedDeal } from './signedDeals';

/** Whether the screen says what a signature would let happen. Where its own fields tell, it always does. */
export function useTypedSignSimulationEnabled(): boolean {
  const isDecodingAllowed = useSelector(selectUseTransactionSimulations);
  const request = useSignatureRequest();
  return isRecognizedPermit(request) || getSignedDeal(request) !== undefined || isDecodingAllowed;
}
