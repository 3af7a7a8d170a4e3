import type { TransactionMeta } from '@nembra/transaction-controller';
import { useEffect } from 'react';
import { Engine } from '~/core/Engine';
import { refreshMoneyAccountBalance } from '~/core/MoneyAccount';
import {
  isMoneyDepositTx,
  isMoneyWithdrawTx,
  isPerpsPredictMoneyDeposit,
  isPerpsPredictMoneyWithdraw,
} from '~/util/money';

const MOVES = [isMoneyDepositTx, isMoneyWithdrawTx, isPerpsPredictMoneyDeposit, isPerpsPredictMoneyWithdraw];

/** Refreshes the money account's balance after a transaction that changes it. */
export function useRefreshMoneyBalanceOnTxConfirm(): void {
  useEffect(() => {
    const refresh = (transaction: TransactionMeta) => {
      if (MOVES.some((isMove) => isMove(transaction))) refreshMoneyAccountBalance();
    };
    const { controllerMessenger } = Engine;
    controllerMessenger.subscribe('TransactionController:transactionConfirmed', refresh);
    return () => controllerMessenger.unsubscribe('TransactionController:transactionConfirmed', refresh);
  }, []);
}
