import { type ActivityItem, computeIsEarliestNonce, getLocalGroup } from '@nembra/activity-formatting';
import { useSelector } from 'react-redux';
import { selectTransactions } from '~/selectors/transactionController';
import { isHardwareAccount, isQRHardwareAccount } from '~/util/address';
import { closeNonceGap } from './closeNonceGap';
import { getPendingTxActionVisibility } from './getPendingTxActionVisibility';
import { cancelUnsignedTransaction, signWaitingTransaction } from './signWaitingTransaction';
import { useSpeedUpCancelActions } from './useSpeedUpCancelActions';

type PendingActions = {
  speedUp?(): void;
  cancel?(): void;
  /** For what waits for the device of its account. */
  sign?(): void;
  /** For what waits behind a nonce that nothing uses. */
  closeGap?(): void;
  /** An earlier transaction holds it up, whatever it pays. */
  isQueued?: boolean;
};

/** What can still be done about an item. */
export function usePendingActions(item: ActivityItem): PendingActions {
  const { onSpeedUpAction, onCancelAction } = useSpeedUpCancelActions();
  const transactions = useSelector(selectTransactions);
  const group = getLocalGroup(item);
  if (!group || item.status !== 'pending') return {};
  const { primaryTransaction, initialTransaction, hasCancelled } = group;
  const { id, txParams } = primaryTransaction;
  const isOnQrDevice = isQRHardwareAccount(txParams.from);
  // A replacement has a type of its own, so the first record tells whether it is a bridge.
  const judged = { ...primaryTransaction, type: initialTransaction.type };
  const visibility = getPendingTxActionVisibility(judged, {
    isQRHardwareAccount: isOnQrDevice,
    isLedgerAccount: !isOnQrDevice && isHardwareAccount(txParams.from),
  });
  if (visibility.showQRSign || visibility.showLedgerSign) {
    return { sign: () => void signWaitingTransaction(id), cancel: () => cancelUnsignedTransaction(id) };
  }
  const canReplace = visibility.showSpeedUpCancel;
  const cancel = canReplace && !hasCancelled ? () => onCancelAction(primaryTransaction) : undefined;
  // This changes nothing of the transaction itself, so it is there also for one that must not be replaced.
  if (primaryTransaction.missingNonce) return { closeGap: () => void closeNonceGap(primaryTransaction), cancel };
  if (!canReplace) return {};
  const isQueued = !computeIsEarliestNonce(primaryTransaction, transactions);
  return {
    isQueued,
    speedUp: isQueued ? undefined : () => onSpeedUpAction(primaryTransaction),
    cancel,
  };
}
