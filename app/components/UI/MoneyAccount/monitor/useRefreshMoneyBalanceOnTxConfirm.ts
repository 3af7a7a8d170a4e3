import type { TransactionMeta } from '@nembra/transaction-controller';
import { useEffect } from 'react';
import { Engine } from '~/core/Engine';
import { reactQueryService } from '~/core/ReactQueryService';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import {
  isMoneyDepositTx,
  isMoneyWithdrawTx,
  isPerpsPredictMoneyDeposit,
  isPerpsPredictMoneyWithdraw,
  MoneyAccountBalanceServiceQueryKeys,
} from '~/util/money';

const MOVES = [isMoneyDepositTx, isMoneyWithdrawTx, isPerpsPredictMoneyDeposit, isPerpsPredictMoneyWithdraw];

/** Has the balance of the money account read again once something has moved it. */
export function useRefreshMoneyBalanceOnTxConfirm(): void {
  useEffect(() => {
    const refresh = (transaction: TransactionMeta) => {
      const address = selectPrimaryMoneyAccount(ReduxService.store.getState())?.address;
      if (!address || !MOVES.some((isMove) => isMove(transaction))) return;
      const queryKey = [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, address];
      void reactQueryService.queryClient.invalidateQueries({ queryKey });
    };
    const { controllerMessenger } = Engine;
    controllerMessenger.subscribe('TransactionController:transactionConfirmed', refresh);
    return () => controllerMessenger.unsubscribe('TransactionController:transactionConfirmed', refresh);
  }, []);
}
