/*
 * Describes delegations as EIP-712 typed data and brings them into the form used for signing,
 * hashing and encoding. `createTypedMessageParams` wraps the struct from `toDelegationStruct` in a
 * domain with the chain and manager contract, which ties the signature to both.
 */
import { type Hex, toChecksumAddress } from '@nembra/primitives';
import type { Delegation, UnsignedDelegation } from './types';

/** The authority of a delegation that comes from the account itself. */
export const ROOT_AUTHORITY: Hex = `0x${'f'.repeat(64)}`;

/** As the delegate, it allows anyone to redeem. */
export const ANY_BENEFICIARY: Hex = '0x0000000000000000000000000000000000000a11';

/**
 * Names, types and order of the fields all enter the hash, so any change makes signatures that the
 * contract won't match. A caveat's `args` is left out and stays unsigned.
 */
export const SIGNABLE_DELEGATION_TYPED_DATA = {
  EIP712Domain: [
    { name: 'name', type: 'string' },
    { name: 'version', type: 'string' },
    { name: 'chainId', type: 'uint256' },
    { name: 'verifyingContract', type: 'address' },
  ],
  Caveat: [
    { name: 'enforcer', type: 'address' },
    { name: 'terms', type: 'bytes' },
  ],
  Delegation: [
    { name: 'delegate', type: 'address' },
    { name: 'delegator', type: 'address' },
    { name: 'authority', type: 'bytes32' },
    { name: 'caveats', type: 'Caveat[]' },
    { name: 'salt', type: 'uint256' },
  ],
};

const checksum = (address: Hex) => toChecksumAddress(address) as Hex;

/** The struct that is signed and passed to the manager. */
export function toDelegationStruct<Given extends UnsignedDelegation & Partial<Delegation>>(delegation: Given) {
  // The spread keeps a `signature` if there is one, which the redemption encoding needs. An empty
  // salt is handled separately because `BigInt('0x')` throws.
  return {
    ...delegation,
    delegate: checksum(delegation.delegate),
    delegator: checksum(delegation.delegator),
    caveats: delegation.caveats.map(({ enforcer, terms, args }) => ({ enforcer: checksum(enforcer), terms, args })),
    salt: delegation.salt === '0x' ? 0n : BigInt(delegation.salt),
  };
}

export function createTypedMessageParams({
  chainId,
  from,
  delegation,
  verifyingContract,
}: {
  chainId: number;
  from: Hex;
  delegation: UnsignedDelegation;
  verifyingContract: Hex;
}) {
  return {
    data: {
      types: SIGNABLE_DELEGATION_TYPED_DATA,
      primaryType: 'Delegation',
      domain: { name: 'DelegationManager', version: '1', chainId, verifyingContract },
      message: toDelegationStruct(delegation),
    },
    from,
  };
}
