import { useCallback } from 'react';
import { type MoneyDepositOptions, useMoneyAccountDeposit } from '~/components/UI/MoneyAccount';
import type { ErrorContext } from '~/util/logger';
import { mayUseMoneyAccount } from './mayUseMoneyAccount';
import { startMoneyFlow } from './startMoneyFlow';

/** Starts a deposit if the user's location allows it, and shows an error when no confirmation can be opened. */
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
