/*
 * Carries a redemption through its back end requests: quote, nonce, creation, preparation and the
 * report of the deposit. Nothing is stored here, so the caller passes the results of one step on
 * to the next. The quote and the nonce come before creation, because the signed authorization
 * contains the quote's id and the nonce. Answers are parsed first and then compared with what was
 * asked for or signed, and a difference rejects the call.
 */
import {
  assertAddressMatches,
  assertIdMatches,
  assertTransactionProofMatches,
  parseRedemptionNonce,
  parseRedemptionOrder,
  parseRedemptionQuote,
  requireVornPositiveAmount,
  requireVornUsdtSettlementConfig,
  VornApiError,
  type VornPublicConfig,
  type VornRedemptionAuthorization,
  type VornRedemptionNonce,
  type VornRedemptionOrder,
  type VornRedemptionQuote,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import type { VornRequestOptions } from './api';
import { requestWorkflow } from './workflow-requests';

/**
 * These terms are compared with strict equality, so even another spelling of the same number
 * counts as a change: '1000' and '01000' differ. Addresses are left out, because they are compared
 * by assertAddressMatches. A term added here is checked both at creation and at preparation.
 */
const AMOUNTS = ['quoteId', 'requestId', 'vornAmount', 'grossUsdt', 'feeUsdt', 'netUsdt', 'rateVersion'] as const;

/** Requests a quote for a redemption. `vornAmount` is in raw VORN. */
export async function createVornRedemptionQuote(
  config: VornPublicConfig,
  session: VornWalletSession,
  vornAmount: string,
  options: VornRequestOptions = {},
): Promise<VornRedemptionQuote> {
  // Both checks come before the request, so a call that fails them never reaches the back end.
  requireVornUsdtSettlementConfig(config);
  requireVornPositiveAmount(vornAmount, 'redemption vornAmount');
  const answer = await requestWorkflow(config, session, '/api/v1/redemptions/quote', 'POST', { vornAmount }, options);
  const quote = parseRedemptionQuote(answer, config, session.wallet);
  // The user would otherwise go on to sign terms for another amount than the one entered.
  if (quote.vornAmount !== vornAmount) throw new VornApiError('VORN redemption quote amount changed');
  return quote;
}

export async function getVornRedemptionNonce(
  config: VornPublicConfig,
  session: VornWalletSession,
  options: VornRequestOptions = {},
): Promise<VornRedemptionNonce> {
  const path = '/api/v1/signing/nonce?purpose=REDEMPTION';
  return parseRedemptionNonce(await requestWorkflow(config, session, path, 'GET', undefined, options), config);
}

/** Creates a redemption. Sending the same request id again returns the same redemption. */
export async function createVornRedemption(
  config: VornPublicConfig,
  session: VornWalletSession,
  authorization: VornRedemptionAuthorization,
  signature: string,
  options: VornRequestOptions = {},
): Promise<VornRedemptionOrder> {
  requireVornUsdtSettlementConfig(config);
  // Only these fields and the signature are sent. The amounts and the other two addresses stay out
  // of the body, so the answer has to be compared with the authorization below.
  const { quoteId, usdtRecipient, requestId, nonce, deadline } = authorization;
  const body = { quoteId, usdtRecipient, requestId, nonce, deadline, signature };
  // The request id goes into the body and is also handed to requestWorkflow, which no other call
  // here does.
  const answer = await requestWorkflow(config, session, '/api/v1/redemptions', 'POST', body, options, requestId);
  const redemption = parseRedemptionOrder(answer, config, session.wallet);
  // The comparisons run after the back end has answered, so a rejection here does not mean that no
  // redemption was created. Sending the same request id again leads back to the same one.
  const { vornReceivingAddress, uPayoutAddress } = authorization;
  assertAddressMatches(redemption.vornReceivingAddress, vornReceivingAddress, 'redemption receiving address');
  assertAddressMatches(redemption.uPayoutAddress, uPayoutAddress, 'redemption payout address');
  assertAddressMatches(redemption.usdtRecipient, usdtRecipient, 'redemption recipient');
  if (AMOUNTS.some((term) => redemption[term] !== authorization[term])) {
    throw new VornApiError('VORN redemption does not match authorization');
  }
  return redemption;
}

/** Rejects with status 404 if the back end does not know the redemption. */
export async function getVornRedemption(
  config: VornPublicConfig,
  session: VornWalletSession,
  id: string,
  options: VornRequestOptions = {},
): Promise<VornRedemptionOrder> {
  requireVornUsdtSettlementConfig(config);
  // The id in the answer is compared with the requested one, so another redemption of the same
  // wallet is not accepted in its place.
  return readRedemption(await requestWorkflow(config, session, pathOf(id), 'GET', undefined, options), config, {
    session,
    id,
  });
}

/**
 * Call this right before the VORN is sent. Returns the current redemption, and rejects if the signed terms have
 * changed.
 */
export async function prepareVornRedemptionPayment(
  config: VornPublicConfig,
  session: VornWalletSession,
  redemption: VornRedemptionOrder,
  options: VornRequestOptions = {},
): Promise<VornRedemptionOrder> {
  requireVornUsdtSettlementConfig(config);
  const { id } = redemption;
  // Preparation is a POST without a body: the id in the path names the redemption.
  const answer = await requestWorkflow(config, session, `${pathOf(id)}/prepare`, 'POST', undefined, options);
  const prepared = readRedemption(answer, config, { session, id });
  // The expiry is compared here but not at creation, because the earlier redemption is the
  // reference and already has one. If it had expiresAt 100 and the answer says 200, the call
  // rejects, even though all amounts are equal.
  if ([...AMOUNTS, 'expiresAt' as const].some((term) => prepared[term] !== redemption[term])) {
    throw new VornApiError('VORN redemption preparation changed its snapshot');
  }
  const addresses = [
    'vornToken',
    'usdtToken',
    'vornSender',
    'vornReceivingAddress',
    'uPayoutAddress',
    'usdtRecipient',
  ] as const;
  // The field's name becomes part of the label, for example 'redemption vornToken', so that a
  // failure shows which address differs.
  for (const name of addresses) assertAddressMatches(prepared[name], redemption[name], `redemption ${name}`);
  return prepared;
}

/** Reports the transfer of the redemption's VORN to the back end. */
export async function attachVornRedemptionDeposit(
  config: VornPublicConfig,
  session: VornWalletSession,
  id: string,
  txHash: string,
  logIndex: number,
  options: VornRequestOptions = {},
): Promise<VornRedemptionOrder> {
  requireVornUsdtSettlementConfig(config);
  const body = { txHash, logIndex };
  const answer = await requestWorkflow(config, session, `${pathOf(id)}/deposit-tx`, 'POST', body, options);
  const redemption = readRedemption(answer, config, { session, id });
  const { depositTxHash, depositLogIndex } = redemption;
  // The answer must name the same transaction and the same log entry. The hash alone would not do,
  // since one transaction can emit several transfers.
  assertTransactionProofMatches(depositTxHash, depositLogIndex, txHash, logIndex, 'redemption deposit');
  return redemption;
}

type Asked = { session: VornWalletSession; id: string };

/**
 * Shared by the calls that know the id beforehand. Creation cannot use it, because the id first
 * appears in its answer.
 */
function readRedemption(answer: unknown, config: VornPublicConfig, { session, id }: Asked): VornRedemptionOrder {
  const redemption = parseRedemptionOrder(answer, config, session.wallet);
  assertIdMatches(redemption.id, id, 'redemption id');
  return redemption;
}

/**
 * Encoding keeps the id within one path segment: 'a/b' becomes 'a%2Fb'.
 */
const pathOf = (id: string) => `/api/v1/redemptions/${encodeURIComponent(id)}` as const;
