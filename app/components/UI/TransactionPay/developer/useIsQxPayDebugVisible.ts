import { useSelector } from 'react-redux';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectQxPayDebugEnabled } from '~/selectors/settings';
import { isProduction, isRc } from '~/util/environment';
import { getPayTransactionType } from '~/util/pay';

/** Whether the developer's button is shown. Always false in a release. */
export function useIsQxPayDebugVisible(): boolean {
  const isEnabled = useSelector(selectQxPayDebugEnabled);
  const transaction = useTransactionMetadataRequest();
  return (isRc || !isProduction()) && isEnabled && getPayTransactionType(transaction) !== undefined;
}
