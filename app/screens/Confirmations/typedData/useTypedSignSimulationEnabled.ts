import { useSelector } from 'react-redux';
import { selectUseTransactionSimulations } from '~/selectors/transactionSimulations';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { isRecognizedPermit } from './permits';

/** Whether the screen says what a signature would let happen. For a permit it always does, which takes no service. */
export function useTypedSignSimulationEnabled(): boolean {
  const isDecodingAllowed = useSelector(selectUseTransactionSimulations);
  return isRecognizedPermit(useSignatureRequest()) || isDecodingAllowed;
}
