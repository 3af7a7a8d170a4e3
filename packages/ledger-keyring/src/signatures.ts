import type { Hex } from '@nembra/primitives';
import { secp256k1 } from '@noble/curves/secp256k1';
import { getAddress, keccak256 } from 'viem/utils';
import type { LedgerSignature } from './types';

/** Parses the v of a message or an authorization: a number, or a decimal or hex string. */
export function parseRecoveryParameter(v: number | string): number {
  if (typeof v === 'number') return v;
  const text = v.trim();
  if (/^0x/i.test(text)) {
    if (!/^0x[0-9a-f]+$/i.test(text)) throw new Error(`Invalid hex recovery parameter: "${v}"`);
    return Number.parseInt(text, 16);
  }
  const value = Number.parseInt(text, /[a-f]/i.test(text) ? 16 : 10);
  if (Number.isNaN(value)) throw new Error(`Invalid recovery parameter: "${v}"`);
  return value;
}

/** Converts any form of v to 0 or 1. */
export function toYParity(v: number): number {
  return v < 27 ? v & 1 : (v - 27) & 1;
}

/** The address that signed a hash; undefined for an invalid signature. */
export function recoverSigner(hash: Hex, { r, s }: LedgerSignature, yParity: number): Hex | undefined {
  try {
    const signature = secp256k1.Signature.fromCompact(r + s).addRecoveryBit(yParity);
    return publicKeyToAddress(signature.recoverPublicKey(hash.slice(2)).toRawBytes(false));
  } catch {
    return undefined;
  }
}

/** The checksummed address of a compressed or uncompressed public key. */
export function publicKeyToAddress(publicKey: Uint8Array | string): Hex {
  const bytes = secp256k1.ProjectivePoint.fromHex(publicKey).toRawBytes(false);
  return getAddress(`0x${keccak256(bytes.subarray(1)).slice(-40)}`);
}
