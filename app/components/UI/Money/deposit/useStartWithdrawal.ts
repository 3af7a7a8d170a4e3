import { useCallback } from 'react';
import { useMoneyAccountWithdrawal } from '~/components/UI/MoneyAccount';
import { startMoneyFlow } from './startMoneyFlow';

/** Starts a withdrawal to the wallet, and shows an error when no confirmation can be opened. */
export function useStartWithdrawal() {
  const { initiateWithdrawal } = useMoneyAccountWithdrawal();
  return useCallback(
    () => startMoneyFlow(() => initiateWithdrawal(), '[Money Account] Failed to initiate a withdrawal to the wallet'),
    [initiateWithdrawal],
  );
}
