/*
 * Describes a signed redemption request that is kept for sending again, and recognises such a
 * record in unknown data. A record counts only if it belongs to the given wallet, chain, quote and
 * request.
 */
import { areAddressesEqual, isObject } from '@nembra/primitives';
import type { VornRedemptionAuthorization } from '@nembra/vorn-protocol';

/** All data of a signed redemption request, so that it can be sent again. */
export type VornRedemptionSubmission = {
  wallet: string;
  chainId: number;
  authorization: VornRedemptionAuthorization;
  signature: string;
};

export function isRedemptionSubmission(
  value: unknown,
  wallet: string,
  chainId: number,
  { quoteId, requestId }: { quoteId: string; requestId: string },
): value is VornRedemptionSubmission {
  // Both levels must be objects before their fields can be read, so null or a record without an
  // authorization gives false instead of throwing.
  if (!isObject(value) || !isObject(value.authorization)) return false;
  const { authorization } = value;
  return (
    areAddressesEqual(String(value.wallet), wallet) &&
    value.chainId === chainId &&
    typeof value.signature === 'string' &&
    typeof authorization.vornAmount === 'string' &&
    authorization.quoteId === quoteId &&
    authorization.requestId === requestId
  );
}
