import type { TransactionMeta } from '@nembra/transaction-controller';
import { useEffect } from 'react';
import { Engine } from '~/core/Engine';
import { invalidateMoneyAccountBalanceCaches } from '~/core/MoneyAccount';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { AppLogger } from '~/util/logger';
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
      const address = selectPrimaryMoneyAccount(ReduxService.store.getState())?.address;
      if (!address || !MOVES.some((isMove) => isMove(transaction))) return;
      invalidateMoneyAccountBalanceCaches(address).catch((error) =>
        AppLogger.error(error, 'The balance of the money account could not be read again'),
      );
    };
    const { controllerMessenger } = Engine;
    controllerMessenger.subscribe('TransactionController:transactionConfirmed', refresh);
    return () => controllerMessenger.unsubscribe('TransactionController:transactionConfirmed', refresh);
  }, []);
}
