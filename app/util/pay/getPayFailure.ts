import { isObject } from '@nembra/primitives';

/** Why a payment by way of a service did not arrive. What has left may be anywhere then, so each needs its own words. */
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

/** Nothing for an error that is not about such a payment. Takes what was thrown, or what a record keeps of it. */
export function getPayFailure(error: unknown): PayFailure | undefined {
  if (!isObject(error) || !ERROR_NAMES.includes(String(error.name))) return undefined;
  return FAILURES[error.code as keyof typeof FAILURES];
}

/** The coin that a purchase has left in the account, such as "0.02 ETH". */
export function getUnusedPurchase(error: unknown): string {
  const details = isObject(error) ? (error.rpc ?? error.data) : undefined;
  return isObject(details) ? String(details.bought) : '';
}
