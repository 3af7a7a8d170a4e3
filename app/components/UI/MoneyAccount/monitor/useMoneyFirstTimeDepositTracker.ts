import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { useEffect } from 'react';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPendingApprovals } from '~/selectors/approvalController';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { openInMain } from '~/util/navigation/openInMain';
import { hasPriorMoneyDeposit, shouldShowMoneyFirstTimeDepositAnimation } from './firstDeposit';

/** Congratulates the user on the first deposit, once. */
export function useMoneyFirstTimeDepositTracker(): void {
  useEffect(() => {
    // A poll may read the new balance before the deposit's event arrives, so check the balance when the deposit is
    // approved.
    const firstIds = new Set<string>();
    const readState = () => {
      EngineService.flushState();
      return ReduxService.store.getState();
    };
    const note = ({ transactionMeta }: { transactionMeta: TransactionMeta }) => {
      if (shouldShowMoneyFirstTimeDepositAnimation(readState(), transactionMeta)) firstIds.add(transactionMeta.id);
    };
    const greet = (transaction: TransactionMeta) => {
      if (transaction.status !== TransactionStatus.confirmed) return;
      const state = readState();
      const wasEmpty = firstIds.delete(transaction.id) && !hasPriorMoneyDeposit(state, transaction.id);
      if (!wasEmpty && !shouldShowMoneyFirstTimeDepositAnimation(state, transaction)) return;
      // Do not interrupt another request, and do not navigate while the wallet is locked.
      const isBusy = Object.keys(selectPendingApprovals(state) ?? {}).some((id) => id !== transaction.id);
      const { navigation } = NavigationHolder;
      if (navigation && !isBusy && selectIsUnlocked(state))
        openInMain(navigation, { screen: RouteNames.MONEY.FIRST_TIME_DEPOSIT });
    };
    const { controllerMessenger } = Engine;
    controllerMessenger.subscribe('TransactionController:transactionApproved', note);
    controllerMessenger.subscribe('TransactionController:transactionConfirmed', greet);
    return () => {
      controllerMessenger.unsubscribe('TransactionController:transactionApproved', note);
      controllerMessenger.unsubscribe('TransactionController:transactionConfirmed', greet);
    };
  }, []);
}
