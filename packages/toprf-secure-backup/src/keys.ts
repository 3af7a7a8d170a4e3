/*
 * Turns the key network's function value into the keys of one password, and signs and encrypts
 * with such keys. The value passes once through the slow deriver, and HKDF then splits the result
 * by purpose, so one slow step yields three independent keys. The cipher and the randomness come
 * from the caller.
 */
import { secp256k1 } from '@noble/curves/secp256k1';
import { hkdf } from '@noble/hashes/hkdf';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils';
import type { AuthKeyPair, KeyDeriver, KeyNetworkCrypto, PasswordKeys, Web3AuthNetwork } from './types';

const IV_BYTES = 12;

/** Normalised, since keyboards compose the same characters differently. */
export function toInput(password: string): Uint8Array {
  return utf8ToBytes(password.normalize('NFKC'));
}

export async function derivePasswordKeys(
  functionValue: Uint8Array,
  { network, keyDeriver }: { network: Web3AuthNetwork; keyDeriver: KeyDeriver },
): Promise<PasswordKeys> {
  // The network's name is part of the salt, so equal function values still give different keys on
  // each network.
  const seed = await keyDeriver(functionValue, utf8ToBytes(`nembra:key-network:${network}`));
  const derive = (use: string) => hkdf(sha256, seed, undefined, utf8ToBytes(`nembra:${use}`), 32);
  const keys = {
    encKey: derive('secrets'),
    pwEncKey: derive('password-chain'),
    authKeyPair: toAuthKeyPair(derive('authentication')),
  };
  // Has to follow the three derivations, which read the seed. It wipes the array that the deriver
  // returned, so the deriver must not keep or reuse that array.
  seed.fill(0);
  return keys;
}

function toAuthKeyPair(sk: Uint8Array): AuthKeyPair {
  return { sk, pk: bytesToHex(secp256k1.getPublicKey(sk, true)) };
}

/** Signs a text, as proof that the sender has the key. */
export function sign(text: string, { sk }: AuthKeyPair): string {
  return secp256k1.sign(sha256(utf8ToBytes(text)), sk).toCompactHex();
}

export function isSignedBy(publicKey: string, text: string, signature: string): boolean {
  try {
    return secp256k1.verify(signature, sha256(utf8ToBytes(text)), publicKey);
  } catch {
    // A malformed key or signature makes the library throw, and counts here as a mismatch.
    return false;
  }
}

/** Returns a random nonce, then the encrypted data with its tag. */
export async function seal(
  crypto: KeyNetworkCrypto,
  { key, data, context }: { key: Uint8Array; data: Uint8Array; context: string },
): Promise<Uint8Array> {
  const iv = crypto.randomBytes(IV_BYTES);
  // The context is authenticated but not stored, so `open` needs the same text again.
  return concatBytes(iv, await crypto.encryptAesGcm({ key, iv, data, additionalData: utf8ToBytes(context) }));
}

/** Throws when the key, the data or the context is wrong. */
export function open(
  crypto: KeyNetworkCrypto,
  { key, data, context }: { key: Uint8Array; data: Uint8Array; context: string },
): Promise<Uint8Array> {
  const [iv, text] = [data.subarray(0, IV_BYTES), data.subarray(IV_BYTES)];
  return crypto.decryptAesGcm({ key, iv, data: text, additionalData: utf8ToBytes(context) });
}
