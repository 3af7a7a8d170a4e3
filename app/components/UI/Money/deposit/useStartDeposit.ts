import { useCallback } from 'react';
import { type MoneyDepositOptions, useMoneyAccountDeposit } from '~/components/UI/MoneyAccount';
import type { ErrorContext } from '~/util/logger';
import { mayUseMoneyAccount } from './mayUseMoneyAccount';
import { startMoneyFlow } from './startMoneyFlow';

/** Begins a deposit for whoever may make one, and tells when there is nothing to confirm. */
export function useStartDeposit() {
  const { initiateDeposit } = useMoneyAccountDeposit();
  return useCallback(
    (options?: MoneyDepositOptions, context: ErrorContext = '[Money Account] Failed to initiate deposit') =>
      startMoneyFlow(async () => {
        if (await mayUseMoneyAccount()) await initiateDeposit(options);
      }, context),
    [initiateDeposit],
  );
}
