import { isFinalVornStatus, type VornRedemptionOrder, VornRedemptionStatus } from '@nembra/vorn-protocol';
import type { VornWorkflowState } from '~/core/VornWorkflows';
import { getStatusTone, type StatusTone } from './statusTone';

export type RedemptionStage =
  | 'unpaid'
  | 'paying'
  | 'sent'
  | 'checked'
  | 'refused'
  | 'paid_out'
  | 'done'
  | 'expired'
  | 'refunded'
  | 'late'
  | 'review';

type Deposit = Pick<
  VornWorkflowState,
  'hasPendingRedemptionTransaction' | 'isRedemptionPaymentRefused' | 'redemptionPaymentTxHash'
>;

/** Stage of a redemption for the user whose VORN is redeemed. */
export function getRedemptionStage(redemption: VornRedemptionOrder, deposit: Deposit): RedemptionStage {
  const { status, depositTxHash, depositReviewReason, payoutReviewReason, refundReviewReason } = redemption;
  if (status === VornRedemptionStatus.Completed) return 'done';
  if (status === VornRedemptionStatus.PayoutConfirmed) return 'paid_out';
  if (status === VornRedemptionStatus.Refunded) return 'refunded';
  if (depositReviewReason ?? payoutReviewReason ?? refundReviewReason) return 'checked';
  if (deposit.isRedemptionPaymentRefused && !depositTxHash) return 'refused';
  const isSent = deposit.hasPendingRedemptionTransaction;
  const hasDeposit = isSent || depositTxHash !== undefined;
  if (isFinalVornStatus(status)) return isSent ? 'late' : hasDeposit ? 'review' : 'expired';
  if (isSent && !depositTxHash && !deposit.redemptionPaymentTxHash) return 'paying';
  return hasDeposit || status !== VornRedemptionStatus.WaitingVorn ? 'sent' : 'unpaid';
}

const TONES: Partial<Record<RedemptionStage, StatusTone>> = {
  checked: 'warning',
  refused: 'error',
  late: 'warning',
  review: 'warning',
};

export const getRedemptionTone = (stage: RedemptionStage, { status }: VornRedemptionOrder): StatusTone =>
  TONES[stage] ?? getStatusTone(status);
