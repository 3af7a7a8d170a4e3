import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { reactQueryService } from '~/core/ReactQueryService';
import { selectMoneyFirstTimeDepositAnimationEnabledFlag } from '~/selectors/featureFlagController/money';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { selectNonReplacedTransactions } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { isMoneyDepositTx, MoneyAccountBalanceServiceQueryKeys } from '~/util/money';

export const hasPriorMoneyDeposit = (state: RootState, transactionId: string): boolean =>
  selectNonReplacedTransactions(state).some(
    (other) => other.id !== transactionId && other.status === TransactionStatus.confirmed && isMoneyDepositTx(other),
  );

/** Uses only the cached balance, and makes no request. */
export function hasExistingMoneyBalance(state: RootState): boolean {
  const address = selectPrimaryMoneyAccount(state)?.address;
  const queryKey = [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, address];
  const balance = reactQueryService.queryClient.getQueryData<{ totalBalance?: string }>(queryKey);
  return new BigNumber(balance?.totalBalance ?? 0).isGreaterThan(0);
}

/** Whether the money account was empty before this deposit. */
export const shouldShowMoneyFirstTimeDepositAnimation = (state: RootState, transaction: TransactionMeta): boolean =>
  isMoneyDepositTx(transaction) &&
  selectMoneyFirstTimeDepositAnimationEnabledFlag(state) &&
  !hasPriorMoneyDeposit(state, transaction.id) &&
  !hasExistingMoneyBalance(state);
