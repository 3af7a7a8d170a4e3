/*
 * Signs a wallet in to the back end and reads its referral data. A sign-in fetches a nonce and a
 * message, checks the message, has it signed and exchanges the signature for a session. That
 * session's access token then authorises the profile request, and its refresh token obtains the
 * next session. Nothing is stored here, so callers must keep the returned session themselves.
 */
import { areAddressesEqual } from '@nembra/primitives';
import {
  isPositiveInteger,
  isValidVornReferralAddress,
  parseReferralConfig,
  parseVornAuthSession,
  parseVornReferralProfile,
  requireVornObject,
  requireVornSignInMessage,
  requireVornString,
  VornApiError,
  type VornReferralConfig,
  VornReferralErrorCode,
  type VornReferralProfile,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import { fetchVornData, type VornRequestOptions } from './api';
import { getVornApiBaseUrl } from './distribution';

/**
 * The two belong together: verification sends the nonce id back along with the exact message that
 * was signed.
 */
export type VornSiweNonce = { nonceId: string; message: string };
/** Signs the message. A rejection cancels the sign-in. */
export type SignVornMessage = (message: string, wallet: string) => Promise<string>;

/** Signs the wallet in. With the sign-in, the back end also binds the wallet to its inviter. */
export async function createVornWalletSession(
  wallet: string,
  inviterWallet: string | undefined,
  chainId: number,
  signMessage: SignVornMessage,
  options: VornRequestOptions = {},
  network?: string,
): Promise<VornWalletSession> {
  const nonce = await createVornSiweNonce(wallet, inviterWallet, chainId, options);
  // createVornSiweNonce trims the wallet for its own use only. Trimming here as well makes the
  // signer and the session's wallet the same text as the one in the request.
  const signer = wallet.trim();
  return verifyVornSiwe(nonce, await signMessage(nonce.message, signer), signer, chainId, network, options);
}

/** Requests the sign-in message. It is checked, so it can be signed as it is. */
export async function createVornSiweNonce(
  givenWallet: string,
  givenInviter: string | undefined,
  chainId: number,
  options: VornRequestOptions = {},
): Promise<VornSiweNonce> {
  const wallet = givenWallet.trim();
  // A blank inviter counts as none: '  ' is trimmed to an empty string and becomes undefined,
  // which skips the address check below.
  const inviterWallet = givenInviter?.trim() || undefined;
  if (!isValidVornReferralAddress(wallet) || (inviterWallet && !isValidVornReferralAddress(inviterWallet))) {
    throw new VornApiError('Invalid referral wallet address');
  }
  if (!isPositiveInteger(chainId)) throw new VornApiError('Invalid VORN chain ID');
  if (areAddressesEqual(wallet, inviterWallet)) {
    // Thrown before any request, but with a referral error code, so that getErrorKey can pick the
    // text for self-invitation and signInVornWalletAgain treats it as a refusal.
    throw new VornApiError('A wallet cannot invite itself', VornReferralErrorCode.SelfInvite, 422);
  }
  const answer = await fetchVornData('/api/v1/auth/siwe/nonce', { body: { wallet, chainId, inviterWallet } }, options);
  const data = requireVornObject(answer, 'SIWE nonce');
  const nonceId = requireVornString(data.nonceId, 'SIWE nonceId');
  const message = requireVornString(data.message, 'SIWE message');
  // In the browser, the back end's URL may be relative to the page.
  const domain = new URL(getVornApiBaseUrl(), globalThis.location?.href).host;
  // This must stay before the return, because signVornMessage signs without asking the user. The
  // domain includes a port that is not the default, as in 'localhost:8080'.
  requireVornSignInMessage(message, { domain, wallet, chainId });
  return { nonceId, message };
}

export async function verifyVornSiwe(
  { nonceId, message }: VornSiweNonce,
  signature: string,
  wallet: string,
  chainId: number,
  network?: string,
  options: VornRequestOptions = {},
): Promise<VornWalletSession> {
  // 130 hex digits are 65 bytes: 32 for r, 32 for s and one for v. A compact signature of 64 bytes
  // is therefore refused, before the nonce is sent.
  if (!/^0x[0-9a-fA-F]{130}$/.test(signature)) throw new VornApiError('Invalid VORN SIWE signature');
  const answer = await fetchVornData('/api/v1/auth/siwe/verify', { body: { nonceId, message, signature } }, options);
  return parseVornAuthSession(answer, wallet, chainId, network);
}

/** Uses up the refresh token. Only `withRestoredVornSession` may renew a stored session. */
export async function refreshVornWalletSession(
  { wallet, chainId, network, refreshToken }: VornWalletSession,
  options: VornRequestOptions = {},
): Promise<VornWalletSession> {
  // A session without a refresh token fails here, before any request.
  const token = requireVornString(refreshToken, 'refresh token');
  const answer = await fetchVornData('/api/v1/auth/refresh', { token, body: { refreshToken } }, options);
  // The old session supplies the wallet, chain and network, since a renewal must not move the
  // session to another one.
  return parseVornAuthSession(requireVornObject(answer, 'refreshed session'), wallet, chainId, network);
}

export async function getVornReferralConfig(options: VornRequestOptions = {}): Promise<VornReferralConfig> {
  return parseReferralConfig(await fetchVornData('/api/v1/referrals/config', {}, options));
}

/**
 * By default, the profile is read on the session's own network. A sign-in passes the network
 * explicitly.
 */
export async function getVornReferralProfile(
  { wallet, chainId, network, accessToken }: VornWalletSession,
  options: VornRequestOptions = {},
  networkProfile = network,
): Promise<VornReferralProfile> {
  // The same network goes into the query and to the parser, so the answer is read for the network
  // that was asked for.
  const path = `/api/v1/referrals/me?network=${encodeURIComponent(networkProfile)}` as const;
  const answer = await fetchVornData(path, { token: accessToken }, options);
  return parseVornReferralProfile(answer, { wallet, chainId, network: networkProfile });
}
