import {
  getVornPaymentLegs,
  isFinalVornStatus,
  isVornPaymentLegPaid,
  type VornOrder,
  VornOrderStatus,
  type VornPaymentLeg,
} from '@nembra/vorn-protocol';
import type { VornWorkflowState } from '~/core/VornWorkflows';
import type { StatusTone } from './statusTone';

export type OrderStage =
  | 'unpaid'
  | 'paying'
  | 'partly_paid'
  | 'booking'
  | 'refused'
  | 'opening'
  | 'done'
  | 'expired'
  | 'cancelled'
  | 'ended_paid'
  | 'refunded';

export type LegStage = 'open' | 'paying' | 'sent' | 'refused' | 'paid';

export const TONE_BY_STAGE: Record<OrderStage, StatusTone> = {
  unpaid: 'warning',
  paying: 'warning',
  partly_paid: 'warning',
  booking: 'warning',
  refused: 'error',
  opening: 'warning',
  done: 'success',
  expired: 'error',
  cancelled: 'error',
  ended_paid: 'warning',
  refunded: 'info',
};

type Payments = Pick<VornWorkflowState, 'orderPayments' | 'payingLeg'>;

/**
 * Stage of an order for the user who pays it. A payment sent by this phone counts even before the back end knows it.
 */
export function getOrderStage(order: VornOrder, payments: Payments): OrderStage {
  const allLegs = getVornPaymentLegs(order);
  const legs = allLegs.map((leg) => getLegStage(leg, payments));
  const isSent = (stage: LegStage) => stage === 'sent' || stage === 'paid';
  if (order.status === VornOrderStatus.Completed) return 'done';
  if (order.status === VornOrderStatus.Refunded) return 'refunded';
  if (legs.includes('refused')) return 'refused';
  if (isFinalVornStatus(order.status)) {
    if (legs.some(isSent)) return 'ended_paid';
    return order.status === VornOrderStatus.Cancelled ? 'cancelled' : 'expired';
  }
  if (payments.payingLeg) return 'paying';
  if (legs.every((stage) => stage === 'paid')) return 'opening';
  // Until the back end has recorded a payment, it may not have arrived.
  const isUnheard = allLegs.some((leg, index) => legs[index] === 'sent' && !leg.txHash);
  if (isUnheard || legs.every(isSent)) return 'booking';
  return legs.some(isSent) ? 'partly_paid' : 'unpaid';
}

export function getLegStage(leg: VornPaymentLeg, { orderPayments, payingLeg }: Payments): LegStage {
  if (isVornPaymentLegPaid(leg)) return 'paid';
  const payment = orderPayments[leg.assetId.toUpperCase()];
  if (leg.txHash || payment) return payment?.isRefused ? 'refused' : 'sent';
  return payingLeg?.assetId === leg.assetId ? 'paying' : 'open';
}
