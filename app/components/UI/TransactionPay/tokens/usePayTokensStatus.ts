import { useSelector } from 'react-redux';
import { usePatience } from '~/hooks/usePatience';
import { useTransactionPayingAccount } from '~/screens/Confirmations';
import { selectArePayTokensRead } from '~/selectors/payTokens';
import type { RootState } from '~/store/types';

export function usePayTokensStatus(): 'reading' | 'read' | 'unknown' {
  const payer = useTransactionPayingAccount();
  const isRead = useSelector((state: RootState) => selectArePayTokensRead(state, payer));
  const isWaiting = usePatience(!isRead && String(payer));
  if (isRead) return 'read';
  return isWaiting ? 'reading' : 'unknown';
}
