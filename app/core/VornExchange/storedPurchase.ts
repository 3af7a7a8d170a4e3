import { isObject, isPositiveDecimal, tryParseJson } from '@nembra/primitives';
import { isHash } from '@nembra/vorn-protocol';
import { KeyValueStorage } from '~/util/storage';
import { getVornApiBaseUrl } from '~/util/vorn';

/** The data for resuming a purchase after a restart. */
export type StoredPurchase = {
  /** Created before the purchase. If it is sent again, the back end returns the same purchase. */
  requestId: string;
  paymentAmount: string;
  purchaseId?: string;
  /** The id of the payment's record in the wallet, which is known before its hash. */
  transactionId?: string;
  hash?: string;
};

const keyOf = (owner: string) => `VORN_PURCHASE_V1:${getVornApiBaseUrl()} ${owner}`;
const isText = (value: unknown) => typeof value === 'string' && value !== '';
const isTextOrAbsent = (value: unknown) => value === undefined || isText(value);

/** A damaged record reads as undefined: the back end and the wallet's own transactions still know the payment. */
export async function readStoredPurchase(owner: string): Promise<StoredPurchase | undefined> {
  const stored = tryParseJson((await KeyValueStorage.getItem(keyOf(owner))) ?? '');
  if (!isObject(stored)) return undefined;
  const { requestId, paymentAmount, purchaseId, transactionId, hash } = stored;
  const isWhole =
    isText(requestId) &&
    isPositiveDecimal(paymentAmount) &&
    isTextOrAbsent(purchaseId) &&
    isTextOrAbsent(transactionId) &&
    (hash === undefined || isHash(hash));
  return isWhole ? (stored as StoredPurchase) : undefined;
}

export function writeStoredPurchase(owner: string, purchase: StoredPurchase | undefined): Promise<void> {
  if (!purchase) return KeyValueStorage.removeItem(keyOf(owner));
  return KeyValueStorage.setItem(keyOf(owner), JSON.stringify(purchase));
}
