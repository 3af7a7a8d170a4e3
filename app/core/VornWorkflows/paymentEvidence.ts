import { ConnectionLostError } from '@nembra/controller-host';
import { isSameHex } from '@nembra/primitives';
import {
  getVornPaymentLegs,
  isFinalVornStatus,
  isVornPaymentLegPaid,
  VORN_USDT_ASSET_ID,
  VornApiError,
  type VornOrder,
  type VornPaymentLeg,
  VornPaymentStatus,
  type VornRedemptionOrder,
} from '@nembra/vorn-protocol';
import type { StoredVornLegTerms, StoredVornPayment, StoredVornWorkflow } from '~/util/vorn/workflow-store';

type Leg = Pick<VornPaymentLeg, 'assetId'>;

/** Whether a payment for the order was sent, or may be about to be. */
export function hasSubmittedOrderPayment(order: VornOrder | undefined, hasPendingTransaction: boolean): boolean {
  if (!order || hasPendingTransaction) return hasPendingTransaction;
  const legs = getVornPaymentLegs(order);
  const isSent = (leg: VornPaymentLeg) => leg.txHash !== undefined || isVornPaymentLegPaid(leg);
  if (legs.length > 1) return order.paymentStatus === VornPaymentStatus.Partial || legs.some(isSent);
  const { paymentStatus, paymentTxHash } = order;
  const isBooked = paymentStatus === VornPaymentStatus.Partial || paymentStatus === VornPaymentStatus.Complete;
  return paymentTxHash !== undefined || isBooked || legs.every(isSent);
}

const RETRYABLE_STATUSES = [408, 425, 429];

/** Whether the same request may succeed a little later. */
export function isRetryablePaymentSyncError(error: unknown): boolean {
  if (!(error instanceof VornApiError)) return error instanceof ConnectionLostError;
  const { status, message } = error;
  if (status === undefined) return /\b(timed out|timeout)\b/i.test(message);
  return RETRYABLE_STATUSES.includes(status) || (status >= 500 && status <= 599);
}

/** Whether the back end has refused the request. An expired session does not count. */
export function isVornRefusal(error: unknown): boolean {
  const isAnswer = error instanceof VornApiError && error.status !== undefined && error.status !== 401;
  return isAnswer && !isRetryablePaymentSyncError(error);
}

export function getStoredPaymentForLeg(stored: StoredVornWorkflow, leg: Leg): StoredVornPayment | undefined {
  const { txHash, logIndex, paymentLegs = {} } = stored;
  if (isUsdt(leg)) return txHash === undefined ? undefined : { txHash, logIndex };
  return paymentLegs[keyOfLeg(paymentLegs, leg)];
}

export function withStoredPaymentForLeg(
  stored: StoredVornWorkflow,
  leg: Leg,
  { txHash, logIndex }: StoredVornPayment,
): StoredVornWorkflow {
  const payment = { txHash, ...(logIndex !== undefined && { logIndex }) };
  if (isUsdt(leg)) return { ...withoutStoredPaymentForLeg(stored, leg), ...payment };
  const { paymentLegs = {} } = stored;
  return { ...stored, paymentLegs: { ...paymentLegs, [keyOfLeg(paymentLegs, leg)]: payment } };
}

export function withoutStoredPaymentForLeg(stored: StoredVornWorkflow, leg: Leg): StoredVornWorkflow {
  if (isUsdt(leg)) {
    const { txHash: _hash, logIndex: _index, ...others } = stored;
    return others;
  }
  const { paymentLegs = {} } = stored;
  const { [keyOfLeg(paymentLegs, leg)]: _leg, ...otherLegs } = paymentLegs;
  return { ...stored, paymentLegs: otherLegs };
}

/** Returns the terms of a leg that the user agrees to. */
export function toLegTerms(leg: VornPaymentLeg): StoredVornLegTerms {
  const { assetId, symbol, tokenAddress, decimals, amountRaw, collectionAddress } = leg;
  return { assetId, symbol, tokenAddress, decimals, amountRaw, collectionAddress };
}

/** Whether the wallet knows a payment that the back end has not accepted. */
export function hasUnattachedOrderEvidence(order: VornOrder, stored: StoredVornWorkflow): boolean {
  const legs = getVornPaymentLegs(order);
  const known = legs.filter((leg) => getStoredPaymentForLeg(stored, leg));
  const storedCount = Object.keys(stored.paymentLegs ?? {}).length + (stored.txHash === undefined ? 0 : 1);
  // A payment for a leg that the order no longer contains counts too.
  if (known.length < storedCount) return true;
  return known.some((leg) => !isSameHex(leg.txHash, getStoredPaymentForLeg(stored, leg)?.txHash));
}

/** Whether the back end knows the redemption's VORN: it has booked, paid out or refunded it. */
export const isDepositKnown = ({ depositTxHash, payoutTxHash, refundTxHash }: VornRedemptionOrder): boolean =>
  (depositTxHash ?? payoutTxHash ?? refundTxHash) !== undefined;

/** Whether VORN was sent for a redemption that has not ended. */
export function hasUnsettledRedemptionEvidence(
  redemption: VornRedemptionOrder | undefined,
  stored: StoredVornWorkflow | undefined,
): boolean {
  const isSame = !redemption || !stored || stored.id === redemption.id;
  const hasStored = stored?.txHash !== undefined || stored?.transactionId !== undefined;
  if (!redemption || !isSame) return hasStored;
  const isSettled = isFinalVornStatus(redemption.status) && (!hasStored || isDepositKnown(redemption));
  return !isSettled && (hasStored || redemption.depositTxHash !== undefined);
}

const isUsdt = ({ assetId }: Leg) => assetId.toUpperCase() === VORN_USDT_ASSET_ID;
const keyOfLeg = (paymentLegs: Record<string, unknown>, { assetId }: Leg) =>
  Object.keys(paymentLegs).find((key) => key.toUpperCase() === assetId.toUpperCase()) ?? assetId;
