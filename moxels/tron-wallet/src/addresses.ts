import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { keccak_256 } from '@noble/hashes/sha3';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import { createBase58check } from '@scure/base';

const base58check = createBase58check(sha256);
const PREFIX = 0x41;

/** The address for an account's 21 bytes. */
export function toAddress(bytes: Uint8Array): string {
  if (bytes.length !== 21 || bytes[0] !== PREFIX) throw new Error('These bytes are no address');
  return base58check.encode(bytes);
}

export const fromAddress = (address: string): Uint8Array => base58check.decode(address);

export function addressOfKey(publicKey: Uint8Array): string {
  const point = secp256k1.ProjectivePoint.fromHex(publicKey).toRawBytes(false);
  return toAddress(Uint8Array.of(PREFIX, ...keccak_256(point.slice(1)).slice(-20)));
}

/** The form of an address in contract calls: 32 bytes in hex, without the network's prefix. */
export const toWord = (address: string): string => bytesToHex(fromAddress(address).slice(1)).padStart(64, '0');

/** The address for such a word, or for its last 20 bytes. */
export const fromWord = (word: string): string => toAddress(hexToBytes(`41${word.slice(-40)}`));
