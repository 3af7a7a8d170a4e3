/*
 * Turns claim answers of the back end into typed records tied to the current wallet and
 * configuration. A quote is parsed first, compared with what was requested, and then given a
 * signing message built from its own checked terms. An order is tied to the session wallet, the
 * configured token and the configured chain. A field that fails its parser or a comparison throws,
 * so callers get a complete record or none.
 */
import { withoutUndefined } from '@nembra/primitives';
import type { VornPublicConfig } from '../config/types';
import {
  fieldsOf,
  requireVornAddress,
  requireVornChainId,
  requireVornDateTime,
  requireVornHash,
  requireVornRawAmount,
  requireVornString,
  requireVornWholeNumber,
} from '../fields';
import { assertAddressMatches, assertChainMatches, assertIdMatches } from '../matches';
import { parseVornTypedData } from '../typedData';
import { VornApiError } from '../VornApiError';
import type { VornClaimOrder, VornClaimQuote } from './types';

/**
 * What the caller asked for. Three of the fields are compared with the quote; the wallet becomes
 * the owner in the signed message.
 */
type ClaimRequest = { wallet: string; pointsAmount: string; vornRecipient: string; requestId: string };

/**
 * Parses the quote of a requested claim. From the back end's typed data only the domain and the types are used: the
 * message is built from the quote's terms, so that the user signs exactly what is shown.
 */
export function parseClaimQuote(answer: unknown, config: VornPublicConfig, request: ClaimRequest): VornClaimQuote {
  const label = 'claim quote';
  const { data, required } = fieldsOf(answer, label);
  const quote = {
    quoteId: required('quoteId', requireVornString),
    requestId: required('requestId', requireVornString),
    nonce: required('nonce', requireVornString),
    deadline: required('deadline', requireVornWholeNumber),
    vornRecipient: requireVornAddress(data.vornRecipient, `${label} recipient`),
    pointsAmount: required('pointsAmount', requireVornRawAmount),
    vornAmount: required('vornAmount', requireVornRawAmount),
    rateVersion: required('rateVersion', requireVornString),
    expiresAt: required('expiresAt', requireVornDateTime),
  };
  // The recipient and the request id must be those of this request, so a quote answered for
  // another claim is refused.
  assertAddressMatches(quote.vornRecipient, request.vornRecipient, `${label} recipient`);
  assertIdMatches(quote.requestId, request.requestId, `${label} requestId`);
  // The amounts are compared as strings, so the request must use the same notation that
  // requireVornRawAmount returns.
  if (quote.pointsAmount !== request.pointsAmount) throw new VornApiError('VORN claim quote amount changed');

  const typedData = parseVornTypedData(data.typedData, 'Claim', config);
  const { quoteId, requestId, nonce, deadline, vornRecipient, pointsAmount, vornAmount, rateVersion } = quote;
  // The chain comes from the configuration and the owner from the request, since the quote has
  // neither field.
  const terms = { chainId: config.chainId, quoteId, owner: request.wallet, pointsAmount, vornAmount, vornRecipient };
  // The message holds the deadline as a string, so 7 becomes "7", while the returned quote keeps
  // the number. The expiry time is not part of what is signed.
  const message = { ...terms, rateVersion, requestId, nonce, deadline: String(deadline) };
  // The message is spread last, so it replaces one that the parsed typed data may contain.
  return { ...quote, typedData: { ...typedData, message } };
}

/**
 * The wallet, token and chain are compared before the rest is read, so an order of another session
 * fails with that reason first. The status is not limited to known values here.
 */
export function parseClaimOrder(answer: unknown, config: VornPublicConfig, sessionWallet: string): VornClaimOrder {
  const label = 'claim order';
  const { data, required, optional } = fieldsOf(answer, label);
  const wallet = required('wallet', requireVornAddress);
  const vornToken = requireVornAddress(data.vornToken, `${label} VORN token`);
  const chainId = requireVornChainId(data.chainId, label);
  assertAddressMatches(wallet, sessionWallet, `${label} wallet`);
  assertAddressMatches(vornToken, config.vornToken, `${label} VORN token`);
  assertChainMatches(chainId, config, label);
  return withoutUndefined({
    id: required('id', requireVornString),
    quoteId: required('quoteId', requireVornString),
    requestId: required('requestId', requireVornString),
    wallet,
    chainId,
    vornToken,
    vornFromAddress: requireVornAddress(data.vornFromAddress, `${label} source`),
    pointsAmount: required('pointsAmount', requireVornRawAmount),
    vornAmount: required('vornAmount', requireVornRawAmount),
    vornRecipient: requireVornAddress(data.vornRecipient, `${label} recipient`),
    rateVersion: required('rateVersion', requireVornString),
    expiresAt: required('expiresAt', requireVornDateTime),
    status: required('status', requireVornString),
    txHash: optional('txHash', requireVornHash),
    createdAt: required('createdAt', requireVornDateTime),
  });
}
