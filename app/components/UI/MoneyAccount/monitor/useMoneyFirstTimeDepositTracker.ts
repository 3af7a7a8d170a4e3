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

/** Greets the first money in the money account, once. */
export function useMoneyFirstTimeDepositTracker(): void {
  useEffect(() => {
    // A poll may read the new balance before the deposit is heard of: what counts is what was there when it left.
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
      // Nobody is torn from another request, or out of the lock.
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
