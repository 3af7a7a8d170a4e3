import type { Hex } from '@nembra/primitives';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';

/**
 * Returns the start of the id under which the wallet stores the calls of a site. It contains the origin, because two
 * sites may choose the same id.
 */
export function toBatchIdStart(id: string, origin = ''): Hex {
  return `0x${bytesToHex(sha256(utf8ToBytes(JSON.stringify([origin, id])))).slice(0, 32)}`;
}
