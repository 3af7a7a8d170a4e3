import { ApprovalType } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { RouteNames } from '~/navigation/routes';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';

const SCREENS = [RouteNames.CONFIRMATION_REQUEST_MODAL, ...Object.values(RouteNames.FULL_SCREEN_CONFIRMATIONS)];

/** Rejects conversions that were left open, for example when the wallet locked: their price is outdated. */
export function useKusdConversionStaleApprovalCleanup(): void {
  const isUnlocked = useSelector(selectIsUnlocked);
  useEffect(() => {
    if (!isUnlocked || isRouteOpen(...SCREENS)) return;
    const { ApprovalController, TransactionController } = Engine.context;
    const { transactions } = TransactionController.state;
    for (const { id, type } of Object.values(ApprovalController.state.pendingApprovals)) {
      const isConversion = transactions.some(
        (transaction) => transaction.id === id && transaction.type === TransactionType.kusdConversion,
      );
      if (type === ApprovalType.Transaction && isConversion) {
        Engine.rejectPendingApproval(id, undefined, { ignoreMissing: true });
      }
    }
  }, [isUnlocked]);
}
