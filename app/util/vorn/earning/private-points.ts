/*
 * Reads a wallet's private points and takes a claim on them from quote through signature and fee,
 * or to cancellation. Reads of points use the access token of the session passed in, while claim
 * requests restore the stored session for the wallet and chain. Each claim answer is parsed and
 * then compared with what the caller asked for or already holds. The request functions never touch
 * the recovery record, so the caller must store, load and remove it around them.
 */
import { isSameHex } from '@nembra/primitives';
import {
  getVornPrivatePointsScopeKey,
  isHash,
  PRIVATE_POINT_DECIMALS,
  parsePrivateClaim,
  parseVornPrivatePointsAccount,
  parseVornPrivatePointsLedger,
  requireVornHash,
  requireVornObject,
  VornApiError,
  type VornPrivateClaim,
  type VornPrivatePointsAccount,
  type VornPrivatePointsLedgerPage,
  type VornPublicConfig,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import { KeyValueStorage } from '../../storage';
import { fetchVornData, type VornRequestOptions } from '../api';
import { getVornApiBaseUrl } from '../distribution';
import { withRestoredVornSession } from '../session-storage';

export async function getVornPrivatePointsAccount(
  config: VornPublicConfig,
  session: VornWalletSession,
  options: VornRequestOptions = {},
): Promise<VornPrivatePointsAccount> {
  const answer = await requestPoints(config, session, '/api/v1/me/points/account', options);
  return parseVornPrivatePointsAccount(answer, config, session.wallet);
}

export async function getVornPrivatePointsLedger(
  config: VornPublicConfig,
  session: VornWalletSession,
  cursor?: string,
  options: VornRequestOptions = {},
): Promise<VornPrivatePointsLedgerPage> {
  // An empty cursor counts as none and asks for the ledger without a query. Any other is encoded,
  // because a character such as "&" or "+" would change the meaning of the query.
  const path = `/api/v1/me/points/ledger${cursor ? `?cursor=${encodeURIComponent(cursor)}` : ''}` as const;
  return parseVornPrivatePointsLedger(await requestPoints(config, session, path, options), config, session.wallet);
}

function requestPoints(
  config: VornPublicConfig,
  { chainId, accessToken: token }: VornWalletSession,
  path: `/api/v1/${string}`,
  options: VornRequestOptions,
): Promise<unknown> {
  const { pointsEpoch, pointDecimals } = config;
  // The config must name a points scope and epoch and use the number of decimals this code is
  // written for, since other decimals would give amounts of the wrong size.
  const isFit = getVornPrivatePointsScopeKey(config) && pointsEpoch && pointDecimals === PRIVATE_POINT_DECIMALS;
  if (!isFit || chainId !== config.chainId) throw new VornApiError('Private points session is unavailable');
  return fetchVornData(path, { token }, options);
}

export type VornClaimContext = { wallet: string; chainId: number };

/** Sending the same request id again returns the existing claim in its current state. */
export async function quotePrivateClaim(
  config: VornPublicConfig,
  context: VornClaimContext,
  amountUWad: string,
  requestId: string,
  options: VornRequestOptions = {},
): Promise<VornPrivateClaim> {
  // The recipient is the claiming wallet itself, so a claim cannot name another address here.
  const body = { amountUWad, vornRecipient: context.wallet, requestId };
  const claim = parsePrivateClaim(await requestClaim(config, context, '/quote', body, options), config, context, true);
  // With a repeated request id the answer may be an older claim, so both values must match. They
  // are compared as text: an amount passed as "0100" does not match "100".
  if (claim.amountUWad !== amountUWad || claim.requestId !== requestId) {
    throw new VornApiError('Private claim request changed');
  }
  return claim;
}

/** Sends the wallet's signature of the terms. The back end then reserves the points. */
export async function signPrivateClaim(
  config: VornPublicConfig,
  context: VornClaimContext,
  claim: VornPrivateClaim,
  signature: string,
): Promise<VornPrivateClaim> {
  return updateClaim(config, context, claim, 'signature', { signature });
}

export async function attachPrivateClaimFee(
  config: VornPublicConfig,
  context: VornClaimContext,
  claim: VornPrivateClaim,
  txHash: string,
): Promise<VornPrivateClaim> {
  // A malformed hash is refused before anything is sent.
  requireVornHash(txHash, 'private claim fee');
  const updated = await updateClaim(config, context, claim, 'fee', { txHash });
  // The answer may still lack a fee hash, which is accepted. A different hash means that another
  // payment is attached to the claim.
  if (updated.feeTxHash && !isSameHex(updated.feeTxHash, txHash)) throw new VornApiError('Private claim fee changed');
  return updated;
}

/**
 * Passes an empty body, whereas `readPrivateClaim` passes none at all.
 */
export const cancelPrivateClaim = (config: VornPublicConfig, context: VornClaimContext, claim: VornPrivateClaim) =>
  updateClaim(config, context, claim, 'cancel', {});

export const readPrivateClaim = (config: VornPublicConfig, context: VornClaimContext, claim: VornPrivateClaim) =>
  updateClaim(config, context, claim);

/**
 * Shared by all requests about an existing claim. Without a step it only reads the claim.
 */
async function updateClaim(
  config: VornPublicConfig,
  context: VornClaimContext,
  claim: VornPrivateClaim,
  step?: 'signature' | 'fee' | 'cancel',
  body?: object,
): Promise<VornPrivateClaim> {
  // For the id "a/b" and the step "fee" this gives "/a%2Fb/fee", so an id cannot add parts to the
  // path.
  const suffix = `/${encodeURIComponent(claim.id)}${step ? `/${step}` : ''}` as const;
  const updated = parsePrivateClaim(await requestClaim(config, context, suffix, body), config, context);
  // A claim may change its state between steps, but not its id or digest. Otherwise the caller
  // would continue with a claim other than the one it holds.
  if (updated.id !== claim.id || !isSameHex(updated.digest, claim.digest)) {
    throw new VornApiError('Private claim fee changed');
  }
  return updated;
}

function requestClaim(
  config: VornPublicConfig,
  { wallet, chainId }: VornClaimContext,
  suffix: `/${string}`,
  body?: object,
  options: VornRequestOptions = {},
): Promise<unknown> {
  const { accountingMode, pointsEpoch, pointDecimals } = config;
  const isOffered = accountingMode === 'PRIVATE_POINTS' && pointDecimals === PRIVATE_POINT_DECIMALS && pointsEpoch;
  // Checked before the session is restored, so a claim for another chain sends no request.
  if (!isOffered || chainId !== config.chainId) throw new VornApiError('Private claims unavailable');
  return withRestoredVornSession(wallet, chainId, ({ accessToken: token }) =>
    fetchVornData(`/api/v1/me/points/claims${suffix}`, { token, body }, options),
  );
}

/** Stored before the quote is requested and until the claim has ended, so that it can continue after a restart. */
export type VornPrivateClaimRecovery = {
  requestId: string;
  amountUWad: string;
  /** The id of the wallet's transaction that pays the fee, which is known before its hash. */
  feeTransactionId?: string;
  feeTxHash?: string;
};

/**
 * The key separates back ends, scopes and wallets, so a claim begun in one is not continued in
 * another. The wallet is in lower case, so that either spelling of an address finds the same
 * record. A change to this format would leave stored claims unfound.
 */
export const privateClaimStorageKey = (wallet: string, scopeKey: string): string =>
  `VORN_PRIVATE_CLAIM_V1:${getVornApiBaseUrl()} ${scopeKey} ${wallet.toLowerCase()}`;

export async function loadPrivateClaim(
  wallet: string,
  scopeKey: string,
): Promise<VornPrivateClaimRecovery | undefined> {
  const text = await KeyValueStorage.getItem(privateClaimStorageKey(wallet, scopeKey));
  if (!text) return undefined;
  const record = requireVornObject(JSON.parse(text), 'private claim recovery');
  const { requestId, amountUWad, feeTxHash } = record;
  const hasRequest = typeof requestId === 'string' && requestId !== '';
  // A damaged record throws instead of returning undefined, which would look as if no claim were
  // under way. The record itself stays in storage.
  if (!hasRequest || typeof amountUWad !== 'string' || !/^\d+$/.test(amountUWad)) {
    throw new VornApiError('Private claim recovery needs review', 'CLAIM_NEEDS_REVIEW');
  }
  if (feeTxHash !== undefined && !isHash(feeTxHash)) {
    throw new VornApiError('Private claim fee recovery needs review', 'CLAIM_NEEDS_REVIEW');
  }
  return record as VornPrivateClaimRecovery;
}

export function storePrivateClaim(
  wallet: string,
  scopeKey: string,
  recovery: VornPrivateClaimRecovery | undefined,
): Promise<void> {
  // Passing undefined removes the record, after which `loadPrivateClaim` finds no claim.
  const key = privateClaimStorageKey(wallet, scopeKey);
  return recovery ? KeyValueStorage.setItem(key, JSON.stringify(recovery)) : KeyValueStorage.removeItem(key);
}
