/*
 * Checks the answer to a sign-in against the wallet, chain and network it was meant for, and
 * builds the session from it. Additional fields are dropped, and nothing is returned unless every
 * field passes.
 */
import { areAddressesEqual } from '@nembra/primitives';
import { isPositiveInteger, requireVornChainId, requireVornObject, requireVornString } from './fields';
import { invalidVornField } from './VornApiError';

/** The signed-in session of one wallet on one chain. Its tokens are secrets. */
export type VornWalletSession = {
  wallet: string;
  chainId: number;
  network: string;
  accessToken: string;
  refreshToken: string;
  tokenType: 'Bearer';
  /** The life of the access token in seconds. */
  expiresIn: number;
};

export function parseVornAuthSession(
  answer: unknown,
  expectedWallet: string,
  expectedChainId: number,
  expectedNetwork?: string,
): VornWalletSession {
  const data = requireVornObject(answer, 'SIWE session');
  const wallet = requireVornString(data.wallet, 'SIWE session wallet');
  const chainId = requireVornChainId(data.chainId, 'SIWE session chainId');
  const network = requireVornString(data.network, 'SIWE session network');
  const { tokenType, expiresIn } = data;
  // Without an expected network, the name is compared with itself, so this part accepts whichever
  // name the answer contains.
  const isExpected =
    areAddressesEqual(wallet, expectedWallet) &&
    chainId === expectedChainId &&
    network === (expectedNetwork ?? network);
  // A foreign session and a malformed one give the same error. The comparison with 'Bearer' also
  // narrows the type for the returned object.
  if (!isExpected || tokenType !== 'Bearer' || !isPositiveInteger(expiresIn)) throw invalidVornField('SIWE session');
  const accessToken = requireVornString(data.accessToken, 'SIWE session accessToken');
  const refreshToken = requireVornString(data.refreshToken, 'SIWE session refreshToken');
  return { wallet, chainId, network, accessToken, refreshToken, tokenType, expiresIn };
}
