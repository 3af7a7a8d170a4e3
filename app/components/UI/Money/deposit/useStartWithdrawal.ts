import { useCallback } from 'react';
import { useMoneyAccountWithdrawal } from '~/components/UI/MoneyAccount';
import { startMoneyFlow } from './startMoneyFlow';

/** Begins a withdrawal to the wallet, and tells when there is nothing to confirm. */
export function useStartWithdrawal() {
  const { initiateWithdrawal } = useMoneyAccountWithdrawal();
  return useCallback(
    () => startMoneyFlow(() => initiateWithdrawal(), '[Money Account] Failed to initiate a withdrawal to the wallet'),
    [initiateWithdrawal],
  );
}
