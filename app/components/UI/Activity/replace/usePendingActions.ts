import { type ActivityItem, computeIsEarliestNonce, getLocalGroup } from '@nembra/activity-formatting';
import { useSelector } from 'react-redux';
import { selectTransactions } from '~/selectors/transactionController';
import { getPendingTxActionVisibility } from './getPendingTxActionVisibility';
import { useSpeedUpCancelActions } from './useSpeedUpCancelActions';

/** What can still be done about an item. `isQueued`: an earlier transaction holds it up, whatever it pays. */
export function usePendingActions(item: ActivityItem): { speedUp?(): void; cancel?(): void; isQueued?: boolean } {
  const { onSpeedUpAction, onCancelAction } = useSpeedUpCancelActions();
  const transactions = useSelector(selectTransactions);
  const group = getLocalGroup(item);
  if (!group || item.status !== 'pending') return {};
  const { primaryTransaction, initialTransaction, hasCancelled } = group;
  // A replacement has a type of its own, so the first record tells whether it is a bridge.
  const judged = { ...primaryTransaction, type: initialTransaction.type };
  if (!getPendingTxActionVisibility(judged).showSpeedUpCancel) return {};
  const isQueued = !computeIsEarliestNonce(primaryTransaction, transactions);
  return {
    isQueued,
    speedUp: isQueued ? undefined : () => onSpeedUpAction(primaryTransaction),
    cancel: hasCancelled ? undefined : () => onCancelAction(primaryTransaction),
  };
}
