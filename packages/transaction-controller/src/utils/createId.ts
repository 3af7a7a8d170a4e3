import type { Hex } from '@nembra/primitives';
import { bytesToHex, randomBytes } from '@noble/hashes/utils';

/** A version-4 UUID. */
export function createId(): string {
  const bytes = randomBytes(16);
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  const hex = bytesToHex(bytes);
  return [hex.slice(0, 8), hex.slice(8, 12), hex.slice(12, 16), hex.slice(16, 20), hex.slice(20)].join('-');
}

export function createBatchId(): Hex {
  return `0x${bytesToHex(randomBytes(16))}`;
}
