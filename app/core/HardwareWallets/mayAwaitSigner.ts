import type { InternalAccount } from '@nembra/primitives';
import { isPayment, type TransactionMeta } from '@nembra/transaction-controller';
import { INTERNAL_ORIGINS } from '~/constants/origins';
import { getWalletTypeOfKeyring } from './getDeviceIdForAddress';

/**
 * Whether a payment that was interrupted by the app's end, before its device signed, can still be signed later.
 * Payments for a trade, a relay or a site cannot: the price, the offer or the requester is gone.
 */
export function mayAwaitSigner(transactionMeta: TransactionMeta, sender: InternalAccount | undefined): boolean {
  const { batchId, canLapse, isExternalSign, isGasFeeSponsored, origin, paysFor } = transactionMeta;
  const { requiredTransactionIds, selectedGasFeeToken, type } = transactionMeta;
  if (!isPayment(type) || !origin || !INTERNAL_ORIGINS.includes(origin)) return false;
  if (batchId || canLapse || paysFor || requiredTransactionIds?.length) return false;
  if (isExternalSign || isGasFeeSponsored || selectedGasFeeToken) return false;
  return sender !== undefined && getWalletTypeOfKeyring(sender.metadata.keyring.type) !== undefined;
}
