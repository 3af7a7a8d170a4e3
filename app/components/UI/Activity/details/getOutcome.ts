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

/** Why a finished item failed; undefined if it succeeded. */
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
  // The money had been sent, whatever failed after that.
  if (relay?.by === 'pay' && relay.isHandedOver) return 'pay_failed';
  // What was signed can still be sent, so it does not count as refused.
  if (error?.name === 'RelayGaveUpError') return 'pay_failed';
  if (txReceipt) return Number(txReceipt.gasUsed) >= Number(txParams.gas) ? 'out_of_gas' : 'reverted';
  if (status === TransactionStatus.dropped || error?.name === 'RelayOvertakenError') return 'dropped';
  // A transaction that has reached a node may still be mined later, so it is not called refused.
  return submittedTime ? 'lost' : 'refused';
}
