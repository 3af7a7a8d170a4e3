import { sha256 } from '@noble/hashes/sha256';

const BYTES = 6;

/** A number from 0 (inclusive) to 1 (exclusive) that depends only on the id. */
export function generateDeterministicRandomNumber(id: string): number {
  const hash = sha256(id).subarray(0, BYTES);
  return hash.reduce((number, byte) => number * 256 + byte, 0) / 256 ** BYTES;
}
