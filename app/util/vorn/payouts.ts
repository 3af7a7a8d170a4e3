/*
 * Turns what a wallet has earned into VORN, by releasing a position or by claiming points. Both
 * need a signature made by the caller between two calls: a release is signed over a nonce fetched
 * first, a claim over the typed data of its quote. The answers are then compared with what was
 * asked for, so a changed recipient or amount rejects. The getters read a release or claim again
 * by its id.
 */
import {
  assertAddressMatches,
  assertIdMatches,
  parseClaimOrder,
  parseClaimQuote,
  parsePositionRelease,
  parsePositionReleaseNonce,
  VornApiError,
  type VornClaimOrder,
  type VornClaimQuote,
  type VornPositionRelease,
  type VornPositionReleaseNonce,
  type VornPublicConfig,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import type { VornRequestOptions } from './api';
import { requestWorkflow } from './workflow-requests';

/**
 * The nonce and deadline returned here go into the typed data that the wallet signs, and must then
 * be passed on unchanged to createVornPositionRelease.
 */
export async function getVornPositionReleaseNonce(
  config: VornPublicConfig,
  session: VornWalletSession,
  options: VornRequestOptions = {},
): Promise<VornPositionReleaseNonce> {
  const path = '/api/v1/signing/nonce?purpose=POSITION_RELEASE';
  return parsePositionReleaseNonce(await requestWorkflow(config, session, path, 'GET', undefined, options), config);
}

export async function createVornPositionRelease(
  config: VornPublicConfig,
  session: VornWalletSession,
  positionId: string,
  vornAmount: string,
  vornRecipient: string,
  requestId: string,
  { deadline, nonce }: VornPositionReleaseNonce,
  signature: string,
  options: VornRequestOptions = {},
): Promise<VornPositionRelease> {
  const path = `/api/v1/positions/${encodeURIComponent(positionId)}/release` as const;
  // These must be the values that were signed. The position is not among them, since it is in the
  // path.
  const body = { vornAmount, vornRecipient, requestId, signature, deadline, nonce };
  // Repeating the call with the same request id after a lost response returns the first release
  // instead of making a second one.
  const answer = await requestWorkflow(config, session, path, 'POST', body, options, requestId);
  const release = parsePositionRelease(answer, config, session.wallet);
  assertIdMatches(release.positionId, positionId, 'position release position');
  assertAddressMatches(release.vornRecipient, vornRecipient, 'position release recipient');
  // Amounts are compared as strings: '250' and '0250' would not match.
  if (release.vornAmount !== vornAmount || release.requestId !== requestId) {
    throw new VornApiError('VORN position release does not match request');
  }
  return release;
}

/** Rejects with status 404 if the back end does not know the release. */
export async function getVornPositionRelease(
  config: VornPublicConfig,
  session: VornWalletSession,
  id: string,
  options: VornRequestOptions = {},
): Promise<VornPositionRelease> {
  const path = `/api/v1/position-releases/${encodeURIComponent(id)}` as const;
  const answer = await requestWorkflow(config, session, path, 'GET', undefined, options);
  const release = parsePositionRelease(answer, config, session.wallet);
  // The id is the release's own, not that of its position or its request.
  assertIdMatches(release.id, id, 'position release id');
  return release;
}

/** Requests a quote for a claim. Its typed data is checked against its terms, so it can be signed as it is. */
export async function createVornClaimQuote(
  config: VornPublicConfig,
  session: VornWalletSession,
  pointsAmount: string,
  vornRecipient: string,
  requestId: string,
  options: VornRequestOptions = {},
): Promise<VornClaimQuote> {
  // The same object is sent and then handed to the parser with the wallet, so the quote is held to
  // exactly what was asked.
  const request = { pointsAmount, vornRecipient, requestId };
  const answer = await requestWorkflow(config, session, '/api/v1/claims/quote', 'POST', request, options, requestId);
  return parseClaimQuote(answer, config, { ...request, wallet: session.wallet });
}

export async function createVornClaim(
  config: VornPublicConfig,
  session: VornWalletSession,
  quote: VornClaimQuote,
  signature: string,
  options: VornRequestOptions = {},
): Promise<VornClaimOrder> {
  // The request id comes from the quote, so the quote and its claim share one. The caller supplies
  // nothing new but the signature.
  const { quoteId, requestId, nonce, deadline } = quote;
  const body = { quoteId, requestId, nonce, deadline, signature };
  const answer = await requestWorkflow(config, session, '/api/v1/claims', 'POST', body, options, requestId);
  const claim = parseClaimOrder(answer, config, session.wallet);
  assertAddressMatches(claim.vornRecipient, quote.vornRecipient, 'claim recipient');
  // The rate version is compared as well as the amounts, so a claim settled under another rate is
  // refused even if its amounts agree. The recipient has its own comparison above, made for
  // addresses.
  const terms = ['quoteId', 'requestId', 'pointsAmount', 'vornAmount', 'rateVersion'] as const;
  if (terms.some((term) => claim[term] !== quote[term])) throw new VornApiError('VORN claim does not match quote');
  return claim;
}

/** Rejects with status 404 if the back end does not know the claim. */
export async function getVornClaim(
  config: VornPublicConfig,
  session: VornWalletSession,
  id: string,
  options: VornRequestOptions = {},
): Promise<VornClaimOrder> {
  const path = `/api/v1/claims/${encodeURIComponent(id)}` as const;
  const answer = await requestWorkflow(config, session, path, 'GET', undefined, options);
  const claim = parseClaimOrder(answer, config, session.wallet);
  // A claim with another id is refused, even if it belongs to the same wallet.
  assertIdMatches(claim.id, id, 'claim id');
  return claim;
}
