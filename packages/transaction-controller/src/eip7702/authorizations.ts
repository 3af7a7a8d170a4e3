/*
 * Turns the authorizations of an EIP-7702 transaction into signed ones, and recovers the signer of
 * a signed one. A complete entry passes through unchanged; any other gets its missing chain id and
 * nonce, is signed by the keyring, and has its signature split into fields. Default nonces build
 * on the transaction's own nonce, so that must be set before signing starts.
 */
import { type Hex, toHex } from '@nembra/primitives';
import { recoverAuthorizationAddress } from 'viem/utils';
import type { TransactionControllerMessenger } from '../messenger';
import type { Authorization, TransactionMeta } from '../types';
import { projectLogger } from '../utils/log';

export type SignedAuthorization = Required<Authorization>;

type SigningRequest = { messenger: TransactionControllerMessenger; transactionMeta: TransactionMeta };

/** Signs the authorizations that have no signature yet. */
export async function signAuthorizationList({
  authorizationList,
  ...request
}: SigningRequest & { authorizationList: Authorization[] }): Promise<SignedAuthorization[]> {
  const signed: SignedAuthorization[] = [];
  for (const [index, authorization] of authorizationList.entries()) {
    // Awaited in turn, so the keyring gets one request at a time and a failure stops the rest. The
    // index also counts entries that are already signed.
    signed.push(await signAuthorization({ ...request, authorization, index }));
  }
  return signed;
}

export async function signAuthorization({
  authorization,
  transactionMeta,
  messenger,
  index,
}: SigningRequest & { authorization: Authorization; index: number }): Promise<SignedAuthorization> {
  if (isAuthorizationSigned(authorization)) {
    projectLogger('Retaining pre-signed authorization', authorization.address);
    return authorization;
  }
  const { address, chainId, nonce } = prepareAuthorization({ authorization, transactionMeta, index });
  const signature = await messenger.call('KeyringController:signEip7702Authorization', {
    chainId: Number(chainId),
    contractAddress: address,
    from: transactionMeta.txParams.from,
    nonce: Number(nonce),
  });
  const signed = { address, chainId, nonce, ...decodeAuthorizationSignature(signature as Hex) };
  projectLogger('Signed authorization', address, nonce);
  return signed;
}

/** Fills in the chain id, and the nonce that the account has after the transaction itself has used one. */
export function prepareAuthorization({
  authorization,
  transactionMeta: { chainId, txParams },
  index,
}: {
  authorization: Authorization;
  transactionMeta: TransactionMeta;
  index: number;
}): Authorization & { chainId: Hex; nonce: Hex } {
  // With a transaction nonce of 0x5, the entry at index 0 gets 0x6 and the one at index 1 gets
  // 0x7. Values that the authorization brings along are kept.
  const prepared = {
    ...authorization,
    chainId: authorization.chainId ?? chainId,
    nonce: authorization.nonce ?? toHex(BigInt(txParams.nonce ?? '0x0') + 1n + BigInt(index)),
  };
  projectLogger('Prepared authorization', prepared);
  return prepared;
}

export function isAuthorizationSigned(authorization: Authorization): authorization is SignedAuthorization {
  const { chainId, nonce, r, s, yParity } = authorization;
  // One missing field makes the entry count as unsigned, and signing then replaces any signature
  // parts it had.
  return [chainId, nonce, r, s, yParity].every((value) => value !== undefined);
}

/** Splits a signature into r, s and the parity, which some devices return as 27 or 28. */
export function decodeAuthorizationSignature(signature: Hex): { r: Hex; s: Hex; yParity: Hex } {
  if (!/^0x[0-9a-f]{130}$/i.test(signature)) throw new Error('The authorization signature does not have 65 bytes');
  const parity = Number.parseInt(signature.slice(130), 16);
  // After the 0x prefix come 64 digits of r, 64 of s and 2 of the parity. A last byte of 1b is 27
  // and gives 0x0, while 1c is 28 and gives 0x1.
  return {
    r: signature.slice(0, 66) as Hex,
    s: `0x${signature.slice(66, 130)}`,
    yParity: (parity >= 27 ? parity - 27 : parity) === 0 ? '0x0' : '0x1',
  };
}

/** The signer's address in lower case, or undefined when it cannot be recovered. */
export async function recoverAuthorizationAuthority(authorization: SignedAuthorization): Promise<Hex | undefined> {
  try {
    const { address, chainId, nonce, r, s, yParity } = authorization;
    const authority = await recoverAuthorizationAddress({
      authorization: {
        address,
        chainId: Number(chainId),
        nonce: Number(nonce),
        r,
        s,
        yParity: Number(yParity),
      },
    });
    // The recovered address has checksum capitals, which would break a plain comparison with a
    // lower-case one.
    return authority.toLowerCase() as Hex;
  } catch (error) {
    projectLogger('Failed to recover authorization authority', authorization.address, error);
    return undefined;
  }
}
