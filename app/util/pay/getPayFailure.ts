import { isObject } from '@nembra/primitives';
import { strings } from '~/locales/i18n';

/**
 * Why a payment through a pay service failed. Each reason has its own text, since the money can be in a different place
 * each time.
 */
const FAILURES = {
  refunded: 'pay_refunded',
  unseen: 'pay_refund_unseen',
  failed: 'pay_failed',
  interrupted: 'pay_interrupted',
  spent: 'pay_spent',
  repeated: 'pay_repeated',
  unused: 'pay_unused',
} as const;
export type PayFailure = (typeof FAILURES)[keyof typeof FAILURES];

const ERROR_NAMES = ['PayError', 'PaymentRefundedError', 'UnusedPurchaseError'];

/** Undefined for other errors. Takes a thrown error, or the one stored with a transaction. */
export function getPayFailure(error: unknown): PayFailure | undefined {
  if (!isObject(error) || !ERROR_NAMES.includes(String(error.name))) return undefined;
  return FAILURES[error.code as keyof typeof FAILURES];
}

/** Tells where the money of a failed payment is. Undefined for the errors without a `PayFailure`. */
export function describePayFailure(error: unknown): string | undefined {
  const failure = getPayFailure(error);
  return failure && strings(`activity_details.outcomes.${failure}.text`, { bought: getUnusedPurchase(error) });
}

/** The native coin that was bought for a payment but not used, such as "0.02 ETH". */
export function getUnusedPurchase(error: unknown): string {
  const details = isObject(error) ? (error.rpc ?? error.data) : undefined;
  return isObject(details) ? String(details.bought) : '';
}
