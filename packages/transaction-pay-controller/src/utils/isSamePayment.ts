import { isSameHex } from '@nembra/primitives';
import type { TransactionPayData, TransactionPayPaymentToken } from '../types';

const AMOUNT_FIELDS = ['accountOverride', 'isMaxAmount', 'isPostQuote', 'paymentOverride', 'tokens'] as const;
const FIAT_FIELDS = ['amountFiat', 'selectedPaymentMethodId'] as const;

/** Whether the user's choices are the same in both records, so that only the quotes can differ. */
export function isSamePayment(left: TransactionPayData, right: TransactionPayData): boolean {
  return hasSameAmounts(left, right) && FIAT_FIELDS.every((key) => left.fiatPayment[key] === right.fiatPayment[key]);
}

/** A new array of tokens counts as a change even with equal content; a new balance of the same token does not. */
export function hasSameAmounts(left: TransactionPayData, right: TransactionPayData): boolean {
  return (
    isSameToken(left.paymentToken, right.paymentToken) && AMOUNT_FIELDS.every((field) => left[field] === right[field])
  );
}

export function isSameToken(
  left: TransactionPayPaymentToken | undefined,
  right: TransactionPayPaymentToken | undefined,
): boolean {
  if (!left || !right) return left === right;
  return left.chainId === right.chainId && isSameHex(left.address, right.address);
}
