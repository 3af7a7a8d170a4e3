import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { keccak_256 } from '@noble/hashes/sha3';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import { createBase58check } from '@scure/base';

const base58check = createBase58check(sha256);
const PREFIX = 0x41;

/** Of an account's 21 bytes. */
export function toAddress(bytes: Uint8Array): string {
  if (bytes.length !== 21 || bytes[0] !== PREFIX) throw new Error('These bytes are no address');
  return base58check.encode(bytes);
}

export const fromAddress = (address: string): Uint8Array => base58check.decode(address);

export function addressOfKey(publicKey: Uint8Array): string {
  const point = secp256k1.ProjectivePoint.fromHex(publicKey).toRawBytes(false);
  return toAddress(Uint8Array.of(PREFIX, ...keccak_256(point.slice(1)).slice(-20)));
}

/** As contracts are called with it: 32 bytes in hex, without the network's prefix. */
export const toWord = (address: string): string => bytesToHex(fromAddress(address).slice(1)).padStart(64, '0');

/** Of such a word, or of the last 20 of its bytes. */
export const fromWord = (word: string): string => toAddress(hexToBytes(`41${word.slice(-40)}`));
