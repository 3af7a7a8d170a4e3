import { type ActivityItem, computeIsEarliestNonce } from '@nembra/activity-formatting';
import { TransactionStatus } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { selectTransactions } from '~/selectors/transactionController';
import { isHardwareAccount, isQRHardwareAccount } from '~/util/address';
import { findLocalGroup } from '../source/useActivitySources';
import { closeNonceGap } from './closeNonceGap';
import { getPendingTxActionVisibility } from './getPendingTxActionVisibility';
import { cancelUnsignedTransaction, signWaitingTransaction } from './signWaitingTransaction';
import { useSpeedUpCancelActions } from './useSpeedUpCancelActions';

type PendingActions = {
  speedUp?(): void;
  cancel?(): void;
  /** For a transaction that waits for its hardware wallet. */
  sign?(): void;
  /** For a transaction that waits behind an unused nonce. */
  closeGap?(): void;
  /** Whether an earlier transaction blocks this one, whatever fee it pays. */
  isQueued?: boolean;
};

export function usePendingActions(item: ActivityItem): PendingActions {
  const { onSpeedUpAction, onCancelAction } = useSpeedUpCancelActions();
  const transactions = useSelector(selectTransactions);
  const group = findLocalGroup(item, transactions);
  if (!group || item.status !== 'pending') return {};
  const { initialTransaction, hasCancelled } = group;
  // If another token pays, the money leaves in a transaction of its own. It has no row, but can be stuck as well.
  const step = transactions.findLast(
    ({ paysFor, status }) => paysFor === initialTransaction.id && status === TransactionStatus.submitted,
  );
  const primaryTransaction = step ?? group.primaryTransaction;
  const { id, txParams } = primaryTransaction;
  const isOnQrDevice = isQRHardwareAccount(txParams.from);
  // A replacement has its own type, so only the first record tells whether this is a bridge.
  const judged = { ...primaryTransaction, type: (step ?? initialTransaction).type };
  const visibility = getPendingTxActionVisibility(judged, {
    isQRHardwareAccount: isOnQrDevice,
    isLedgerAccount: !isOnQrDevice && isHardwareAccount(txParams.from),
  });
  if (visibility.showQRSign || visibility.showLedgerSign) {
    return { sign: () => void signWaitingTransaction(id), cancel: () => cancelUnsignedTransaction(id) };
  }
  const canReplace = visibility.showSpeedUpCancel;
  const cancel = canReplace && !hasCancelled && !step ? () => onCancelAction(primaryTransaction) : undefined;
  // Closing the gap does not change the transaction, so it is offered even if the transaction cannot be replaced.
  if (primaryTransaction.missingNonce) return { closeGap: () => void closeNonceGap(primaryTransaction), cancel };
  if (!canReplace) return {};
  const isQueued = !computeIsEarliestNonce(primaryTransaction, transactions);
  return {
    isQueued,
    speedUp: isQueued ? undefined : () => onSpeedUpAction(primaryTransaction),
    cancel,
  };
}
