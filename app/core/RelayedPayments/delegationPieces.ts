/*
 * Prepares the signed pieces of a delegated call: the delegation itself and the list of EIP-7702
 * authorizations that goes with it. Both exported functions take the wallet's abilities as a
 * `DelegationSigner` and keep no state between calls. The list starts with authorizations already
 * signed by other accounts, and the account's own one is signed and added last if it is not
 * upgraded yet.
 */
import type { Delegation, SignDelegationRequest, UnsignedDelegation } from '@nembra/delegation-controller';
import type { Eip7702AuthorizationToSign } from '@nembra/keyring-controller';
import { type Hex, isSameHex } from '@nembra/primitives';
import {
  type AtomicBatchSupport,
  type Authorization,
  decodeAuthorizationSignature,
  isAuthorizationSigned,
  recoverAuthorizationAuthority,
  type SignedAuthorization,
  type TransactionMeta,
} from '@nembra/transaction-controller';
import { createProjectLogger } from '~/util/logger';

const log = createProjectLogger('delegation-publish-hook');

/** The functions of the wallet that a delegated call needs. */
export type DelegationSigner = {
  signDelegation: (request: SignDelegationRequest) => Promise<Hex>;
  signEip7702Authorization: (authorization: Eip7702AuthorizationToSign) => Promise<string>;
  /** Returns the account's next nonce on chain, counting its pending transactions. */
  getNextNonce: (address: Hex, networkClientId: string) => Promise<Hex>;
};

export async function signDelegation(
  chainId: Hex,
  delegation: UnsignedDelegation,
  signer: DelegationSigner,
): Promise<Delegation> {
  log('Signing delegation');
  return { ...delegation, signature: await signer.signDelegation({ chainId, delegation }) };
}

/** Returns the authorizations that others have signed, and the account's own one if it still has to be upgraded. */
export async function buildAuthorizationList(
  transactionMeta: TransactionMeta,
  { isSupported, upgradeContractAddress }: AtomicBatchSupport,
  signer: DelegationSigner,
): Promise<SignedAuthorization[] | undefined> {
  const { txParams } = transactionMeta;
  // Entries recovered to `from` are dropped here, so an old authorization of the account cannot
  // stand beside the fresh one signed below.
  const foreign = await getForeignAuthorizations(txParams.authorizationList ?? [], txParams.from);
  log('Foreign authorizations', foreign.length);
  // An upgraded account needs no authorization of its own, and an empty list becomes undefined.
  // With one foreign entry the result is that entry alone.
  if (isSupported) return foreign.length > 0 ? foreign : undefined;
  return [...foreign, await signOwnAuthorization(transactionMeta, upgradeContractAddress, signer)];
}

async function signOwnAuthorization(
  { chainId, networkClientId, txParams }: TransactionMeta,
  contractAddress: Hex | undefined,
  { getNextNonce, signEip7702Authorization }: DelegationSigner,
): Promise<SignedAuthorization> {
  const { from } = txParams;
  const nextNonce = await getNextNonce(from, networkClientId);
  // A nonce already set on the transaction wins over the one from the chain.
  const nonce = txParams.nonce ?? nextNonce;
  log('Including authorization as not upgraded');
  // Throws before the signer is called, so a missing address never leads to a signature request.
  if (!contractAddress) throw new Error('Upgrade contract address not found');
  // The signer takes plain numbers, while the returned entry keeps the hex forms: chain `0x1` is
  // signed as 1.
  const signature = await signEip7702Authorization({
    chainId: Number(chainId),
    contractAddress,
    from,
    nonce: Number(nonce),
  });
  return { address: contractAddress, chainId, nonce, ...decodeAuthorizationSignature(signature as Hex) };
}

async function getForeignAuthorizations(list: Authorization[], from: Hex): Promise<SignedAuthorization[]> {
  const foreign: SignedAuthorization[] = [];
  // Unsigned entries are left out silently, because no signer can be recovered from them.
  for (const authorization of list.filter(isAuthorizationSigned)) {
    const authority = await recoverAuthorizationAuthority(authorization);
    // An entry without a recoverable signer is logged and skipped, and the rest of the list is
    // still used.
    if (!authority) log('Failed to recover authorization signer', authorization.address);
    else if (!isSameHex(authority, from)) foreign.push(authorization);
  }
  return foreign;
}
