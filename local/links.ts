import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';

// A public test key. The local value of the build setting that verifies links belongs to it.
const SIGNING_KEY = '5167'.repeat(16);

/** Signs a universal link like the app's own makers: `signLink('https://link.vornel.example/home')`. */
export function signLink(url: string): string {
  const signature = secp256k1.sign(sha256(utf8ToBytes(url)), SIGNING_KEY);
  return `${url}${url.includes('?') ? '&' : '?'}sig=${bytesToHex(signature.toCompactRawBytes())}`;
}
