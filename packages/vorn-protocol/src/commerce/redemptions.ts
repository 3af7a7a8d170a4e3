/*
 * Handles a redemption from its quote to its order. A parsed quote and a signing nonce become an
 * authorization, and the authorization becomes the typed data that the wallet signs. The order
 * parser reuses the quote parser, so an order passes the same wallet, token and chain comparisons.
 * Both parsers throw when the configuration has no USDT settlement.
 */
import { withoutUndefined } from '@nembra/primitives';
import { requireVornUsdtSettlementConfig } from '../config/pricing';
import type { VornPublicConfig } from '../config/types';
import {
  fieldsOf,
  requireVornAddress,
  requireVornChainId,
  requireVornDateTime,
  requireVornHash,
  requireVornPositiveAmount,
  requireVornRawAmount,
  requireVornString,
  requireVornWholeNumber,
} from '../fields';
import { assertAddressMatches, assertChainMatches } from '../matches';
import type { VornTypedData } from '../typedData';
import type {
  VornRedemptionAuthorization,
  VornRedemptionNonce,
  VornRedemptionOrder,
  VornRedemptionQuote,
} from './types';

/** Adds to the shown terms the fields that identify the request. */
export function buildVornRedemptionAuthorization(
  quote: VornRedemptionQuote,
  { nonce, deadline }: Pick<VornRedemptionNonce, 'nonce' | 'deadline'>,
  requestId: string,
): VornRedemptionAuthorization {
  // The terms are picked by name because whatever the authorization holds is later spread into the
  // signed message. Spreading the whole quote would add `wallet`, `chainId`, the token addresses
  // and `expiresAt` to it.
  const { quoteId, vornReceivingAddress, uPayoutAddress, vornAmount, grossUsdt, feeUsdt, netUsdt, rateVersion } = quote;
  const terms = { quoteId, vornReceivingAddress, uPayoutAddress, vornAmount, grossUsdt, feeUsdt, netUsdt, rateVersion };
  // The payout goes to the wallet that was quoted; a caller cannot choose another recipient here.
  return { ...terms, usdtRecipient: quote.wallet, requestId, nonce, deadline };
}

/** The typed data that the wallet signs to redeem VORN. */
export function buildVornRedemptionTypedData(
  { chainId }: VornPublicConfig,
  owner: string,
  { deadline, ...terms }: VornRedemptionAuthorization,
  { types, primaryType, domain }: VornRedemptionNonce,
): VornTypedData {
  // The message takes its nonce and deadline from the authorization, but its types and domain from
  // the nonce object. Both builders therefore need the same nonce object. The deadline changes
  // from a number to decimal text, for example 1700000000 to "1700000000".
  return { types, primaryType, domain, message: { chainId, owner, ...terms, deadline: String(deadline) } };
}

export function parseRedemptionOrder(answer: unknown, config: VornPublicConfig, wallet: string): VornRedemptionOrder {
  // The quote parser makes this check too. Making it here first reports a missing settlement
  // before any malformed field of the order.
  requireVornUsdtSettlementConfig(config);
  const label = 'redemption order';
  const { data, required, optional } = fieldsOf(answer, label);
  // An order names its wallet `vornSender`. Copying that value to `wallet`, after the spread so
  // that it replaces any `wallet` in the answer, lets the quote parser compare the sender with the
  // session's wallet. Errors in the shared fields therefore carry the label "redemption quote".
  return withoutUndefined({
    ...parseRedemptionQuote({ ...data, wallet: data.vornSender }, config, wallet),
    id: required('id', requireVornString),
    requestId: optional('requestId', requireVornString),
    vornSender: requireVornAddress(data.vornSender, `${label} sender`),
    usdtRecipient: requireVornAddress(data.usdtRecipient, `${label} recipient`),
    status: required('status', requireVornString),
    depositTxHash: optional('depositTxHash', requireVornHash),
    depositLogIndex: optional('depositLogIndex', requireVornWholeNumber),
    depositReviewReason: optional('depositReviewReason', requireVornString),
    payoutTxHash: optional('payoutTxHash', requireVornHash),
    payoutLogIndex: optional('payoutLogIndex', requireVornWholeNumber),
    payoutReviewReason: optional('payoutReviewReason', requireVornString),
    refundTxHash: optional('refundTxHash', requireVornHash),
    refundLogIndex: optional('refundLogIndex', requireVornWholeNumber),
    refundReviewReason: optional('refundReviewReason', requireVornString),
    createdAt: required('createdAt', requireVornDateTime),
  });
}

export function parseRedemptionQuote(answer: unknown, config: VornPublicConfig, sessionWallet: string) {
  // The settlement's token address is the configured `usdtToken`, but it is available only when
  // `usdtCodeHash` is configured as well.
  const settlement = requireVornUsdtSettlementConfig(config);
  const label = 'redemption quote';
  const { data, required } = fieldsOf(answer, label);
  const wallet = required('wallet', requireVornAddress);
  const vornToken = requireVornAddress(data.vornToken, `${label} VORN token`);
  const usdtToken = requireVornAddress(data.usdtToken, `${label} USDT token`);
  const chainId = requireVornChainId(data.chainId, label);
  // The comparisons run after the four values have been read in their proper formats and before
  // the amounts, so a quote for another wallet, token or chain is refused first.
  assertAddressMatches(wallet, sessionWallet, `${label} wallet`);
  assertAddressMatches(vornToken, config.vornToken, `${label} VORN token`);
  assertAddressMatches(usdtToken, settlement.tokenAddress, `${label} USDT token`);
  assertChainMatches(chainId, config, label);
  // Unlike the other three amounts, `feeUsdt` is not read with the reader for positive amounts.
  const quote: VornRedemptionQuote = {
    quoteId: required('quoteId', requireVornString),
    wallet,
    chainId,
    vornToken,
    usdtToken,
    vornReceivingAddress: requireVornAddress(data.vornReceivingAddress, `${label} receiving address`),
    uPayoutAddress: requireVornAddress(data.uPayoutAddress, `${label} payout address`),
    vornAmount: required('vornAmount', requireVornPositiveAmount),
    grossUsdt: required('grossUsdt', requireVornPositiveAmount),
    feeUsdt: required('feeUsdt', requireVornRawAmount),
    netUsdt: required('netUsdt', requireVornPositiveAmount),
    rateVersion: required('rateVersion', requireVornString),
    expiresAt: required('expiresAt', requireVornDateTime),
  };
  return quote;
}
