/*
 * Derives addresses from secp256k1 keys and signs transactions, personal messages, typed data and
 * EIP-7702 authorizations. Each signer first reduces its input to a 32-byte hash, which signHash
 * signs as r, s and a recovery number of 0 or 1. The callers then differ in how they pack these: a
 * transaction gets them as fields, the others as one 65-byte hex string.
 */
import type { Hex } from '@nembra/primitives';
import { secp256k1 } from '@noble/curves/secp256k1';
import { bytesToHex } from '@noble/hashes/utils';
import type { TransactionSerializable } from 'viem';
import { getAddress, hashAuthorization, hashMessage, hexToBytes, keccak256, serializeTransaction } from 'viem/utils';
import { KeyringControllerError } from '../errors';
import type { Eip7702AuthorizationToSign, SignedTransaction, TypedMessageToSign, TypedMessageVersion } from '../types';
import { hashTypedMessage } from './hashTypedMessage';
import { prepareCurve } from './prepareCurve';

/** The checksummed address of a private key. */
export function privateKeyToAddress(privateKey: Uint8Array): Hex {
  prepareCurve();
  return publicKeyToAddress(secp256k1.getPublicKey(privateKey, false));
}

/** The checksummed address of an uncompressed public key. */
export function publicKeyToAddress(publicKey: Uint8Array): Hex {
  // An uncompressed key is 65 bytes: the marker byte 0x04, then x and y. Only x and y are hashed,
  // and the last 40 hex digits of the hash are the 20-byte address.
  return getAddress(`0x${keccak256(publicKey.subarray(1)).slice(-40)}`);
}

export function signTransaction(transaction: TransactionSerializable, privateKey: Uint8Array): SignedTransaction {
  // When a signed transaction is signed again, its old signature must not be included.
  const { r: _r, s: _s, v: _v, yParity: _yParity, ...unsigned } = transaction as SignedTransaction;
  // Zero is refused as well as undefined.
  if (!unsigned.chainId) {
    throw new KeyringControllerError(
      'A transaction without a chain id would be valid on every chain',
      'invalid-request',
    );
  }
  // For a legacy transaction the serializer puts the chain id into the hashed bytes (EIP-155).
  const { r, s, recovery } = signHash(keccak256(serializeTransaction(unsigned as TransactionSerializable)), privateKey);
  const signature = { r: toWord(r), s: toWord(s), v: BigInt(27 + recovery), yParity: recovery };
  return { ...unsigned, ...signature } as SignedTransaction;
}

/** Signs with the EIP-191 prefix. Whole bytes after "0x" are read as hex, anything else as plain text. */
export function signPersonalMessage(data: string, privateKey: Uint8Array): Hex {
  // "0x" alone counts as zero bytes, while "0xabc" has an odd digit and is signed as text.
  const isBytes = /^0x([0-9a-fA-F]{2})*$/.test(data);
  return toSignature(signHash(hashMessage(isBytes ? { raw: data as Hex } : data), privateKey));
}

export function signTypedMessage(
  data: TypedMessageToSign['data'],
  version: TypedMessageVersion,
  privateKey: Uint8Array,
): Hex {
  return toSignature(signHash(hashTypedMessage(data, version), privateKey));
}

export function signEip7702Authorization(
  { chainId, contractAddress, nonce }: Omit<Eip7702AuthorizationToSign, 'from'>,
  privateKey: Uint8Array,
): Hex {
  // The last byte stays 0 or 1 here, without the 27 that message signatures add.
  const { r, s, recovery } = signHash(hashAuthorization({ chainId, contractAddress, nonce }), privateKey);
  return joinSignature(r, s, recovery);
}

type RecoverableSignature = { r: bigint; s: bigint; recovery: number };

function signHash(hash: Hex, privateKey: Uint8Array): RecoverableSignature {
  prepareCurve();
  return secp256k1.sign(hexToBytes(hash), privateKey, { lowS: true });
}

function toSignature({ r, s, recovery }: RecoverableSignature): Hex {
  return joinSignature(r, s, 27 + recovery);
}

function joinSignature(r: bigint, s: bigint, last: number): Hex {
  return `${toWord(r)}${toWord(s).slice(2)}${bytesToHex(Uint8Array.of(last))}`;
}

/**
 * Pads to 32 bytes, since a value with leading zeros would otherwise shorten the joined signature:
 * 5 becomes 63 zeros and a 5.
 */
function toWord(value: bigint): Hex {
  return `0x${value.toString(16).padStart(64, '0')}`;
}
