import { ed25519 } from '@noble/curves/ed25519';
import { p256 } from '@noble/curves/p256';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes } from '@noble/hashes/utils';
import { decode } from 'cborg';

/** The accepted signature algorithms, in order of preference. */
const ALGORITHMS = { EdDSA: -8, ES256: -7, RS256: -257 } as const;

/** Verifies a signature with a public key in COSE form. Returns false for invalid data. */
export function verifySignature(coseKey: Uint8Array, data: Uint8Array, signature: Uint8Array): boolean {
  try {
    const key: Map<number, unknown> = decode(coseKey, { useMaps: true });
    switch (key.get(3)) {
      case ALGORITHMS.EdDSA:
        return key.get(1) === 1 && key.get(-1) === 6 && ed25519.verify(signature, data, readBytes(key, -2));
      case ALGORITHMS.ES256: {
        if (key.get(1) !== 2 || key.get(-1) !== 1) return false;
        const point = concatBytes(Uint8Array.of(4), readBytes(key, -2), readBytes(key, -3));
        // Authenticators may return either of the two valid forms of s.
        return p256.verify(p256.Signature.fromDER(signature), sha256(data), point, { lowS: false });
      }
      case ALGORITHMS.RS256:
        return key.get(1) === 3 && verifyRs256(readBytes(key, -1), readBytes(key, -2), data, signature);
      default:
        return false;
    }
  } catch {
    return false;
  }
}

function readBytes(key: Map<number, unknown>, name: number): Uint8Array {
  const value = key.get(name);
  if (!(value instanceof Uint8Array)) throw new Error('The key is incomplete');
  return value;
}

/** The bytes before a SHA-256 digest in a signed block. */
const DIGEST_INFO = '3031300d060960864801650304020105000420';

function verifyRs256(modulus: Uint8Array, exponent: Uint8Array, data: Uint8Array, signature: Uint8Array): boolean {
  // Shorter keys are insecure, and much longer ones would block the phone.
  if (modulus.length < 256 || modulus.length > 512 || exponent.length > 4) return false;
  const [n, value] = [toNumber(modulus), toNumber(signature)];
  if (signature.length !== modulus.length || value >= n) return false;
  const block = raise(value, toNumber(exponent), n)
    .toString(16)
    .padStart(2 * modulus.length, '0');
  const end = `00${DIGEST_INFO}${bytesToHex(sha256(data))}`;
  return block === `0001${'f'.repeat(2 * modulus.length - 4 - end.length)}${end}`;
}

const toNumber = (bytes: Uint8Array): bigint => BigInt(`0x${bytesToHex(bytes)}`);

function raise(base: bigint, exponent: bigint, modulus: bigint): bigint {
  let result = 1n;
  let power = base;
  for (let rest = exponent; rest > 0n; rest >>= 1n) {
    if (rest & 1n) result = (result * power) % modulus;
    power = (power * power) % modulus;
  }
  return result;
}
