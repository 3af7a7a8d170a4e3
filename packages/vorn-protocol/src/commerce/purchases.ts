/*
 * Turns an untyped answer into a wallet purchase that belongs to the current session. Field
 * formats are read first; the finished record is then compared with the caller's wallet and the
 * public configuration. The comparison results are not used, so those helpers can refuse a
 * purchase only by throwing. No partial purchase is returned.
 */
import { withoutUndefined } from '@nembra/primitives';
import type { VornPublicConfig } from '../config/types';
import {
  fieldsOf,
  requireVornAddress,
  requireVornChainId,
  requireVornDateTime,
  requireVornHash,
  requireVornPositiveAmount,
  requireVornString,
  requireVornWholeNumber,
} from '../fields';
import { assertAddressMatches, assertChainMatches } from '../matches';
import { VornApiError } from '../VornApiError';
import type { VornWalletPurchase } from './types';

export function parseWalletPurchase(answer: unknown, config: VornPublicConfig, wallet: string): VornWalletPurchase {
  const label = 'wallet purchase';
  const { data, required, optional } = fieldsOf(answer, label);
  // Drops the keys of absent optional fields, so a purchase without a payment has no
  // `paymentTxHash` key instead of one set to undefined.
  const purchase = withoutUndefined({
    id: required('id', requireVornString),
    requestId: required('requestId', requireVornString),
    wallet: required('wallet', requireVornAddress),
    chainId: requireVornChainId(data.chainId, label),
    usdtToken: required('usdtToken', requireVornAddress),
    paymentAmount: required('paymentAmount', requireVornPositiveAmount),
    vornAmount: required('vornAmount', requireVornPositiveAmount),
    settlementAddress: required('settlementAddress', requireVornAddress),
    status: required('status', requireVornString),
    paymentTxHash: optional('paymentTxHash', requireVornHash),
    paymentLogIndex: optional('paymentLogIndex', requireVornWholeNumber),
    deliveryTxHash: optional('deliveryTxHash', requireVornHash),
    createdAt: required('createdAt', requireVornDateTime),
    expiresAt: required('expiresAt', requireVornDateTime),
  });
  assertAddressMatches(purchase.wallet, wallet, `${label} wallet`);
  assertAddressMatches(purchase.usdtToken, config.usdtToken, `${label} USDT token`);
  assertChainMatches(purchase.chainId, config, label);
  // The collection address is optional in the configuration, so it must be present before the
  // settlement address can be compared with it. Without one, even a well-formed purchase is
  // refused.
  if (!config.usdtCollectionAddress) throw new VornApiError('VORN wallet purchases are not configured');
  assertAddressMatches(purchase.settlementAddress, config.usdtCollectionAddress, `${label} settlement address`);
  return purchase;
}
