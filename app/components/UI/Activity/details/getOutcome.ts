import { type ActivityItem, getLocalGroup, wasCancelTooLate } from '@nembra/activity-formatting';
import { TransactionStatus } from '@nembra/transaction-controller';
import { getPayFailure, type PayFailure } from '~/util/pay';

export type Outcome =
  | 'canceled'
  | 'cancel_too_late'
  | 'out_of_gas'
  | 'reverted'
  | 'dropped'
  | 'refused'
  | 'lost'
  | 'pay_unseen'
  | PayFailure;

/** Why an item that has ended did not end as it was meant to; nothing where it did. */
export function getOutcome(item: ActivityItem): Outcome | undefined {
  const group = getLocalGroup(item);
  if (item.status === 'cancelled') return 'canceled';
  if (item.status === 'success') {
    if (group?.primaryTransaction.nembraPay?.claim === 'unseen') return 'pay_unseen';
    return group && wasCancelTooLate(group) ? 'cancel_too_late' : undefined;
  }
  if (item.status === 'pending') return undefined;
  if (!group) return 'reverted';
  const { error, relay, status, submittedTime, txParams, txReceipt } = group.primaryTransaction;
  const payFailure = getPayFailure(error);
  if (payFailure) return payFailure;
  // The money had left, whatever it was that failed then.
  if (relay?.by === 'pay' && relay.isHandedOver) return 'pay_failed';
  if (txReceipt) return Number(txReceipt.gasUsed) >= Number(txParams.gas) ? 'out_of_gas' : 'reverted';
  if (status === TransactionStatus.dropped) return 'dropped';
  // Of one that has reached a node, the wallet cannot promise that it never arrives.
  return submittedTime ? 'lost' : 'refused';
}
