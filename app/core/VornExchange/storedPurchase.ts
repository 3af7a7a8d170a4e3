import { isObject, isPositiveDecimal, tryParseJson } from '@nembra/primitives';
import { isHash } from '@nembra/vorn-protocol';
import { KeyValueStorage } from '~/util/storage';
import { getVornApiBaseUrl } from '~/util/vorn';

/** What is needed to take a purchase up again after a restart. */
export type StoredPurchase = {
  /** Made before the purchase: sent again, it gives the same one. */
  requestId: string;
  paymentAmount: string;
  purchaseId?: string;
  /** The wallet's own record of the payment, known before its hash. */
  transactionId?: string;
  hash?: string;
};

const keyOf = (owner: string) => `VORN_PURCHASE_V1:${getVornApiBaseUrl()} ${owner}`;
const isText = (value: unknown) => typeof value === 'string' && value !== '';
const isTextOrAbsent = (value: unknown) => value === undefined || isText(value);

/** A damaged record reads as none: the back end and the wallet's own transactions still tell of the payment. */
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
