import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';

// Known to everybody. Its public half is the local value of the build setting for the key that verifies links.
const SIGNING_KEY = '5167'.repeat(16);

/** Signs a universal link as the makers of the app would: `signLink('https://link.vornel.example/home')`. */
export function signLink(url: string): string {
  const signature = secp256k1.sign(sha256(utf8ToBytes(url)), SIGNING_KEY);
  return `${url}${url.includes('?') ? '&' : '?'}sig=${bytesToHex(signature.toCompactRawBytes())}`;
}
