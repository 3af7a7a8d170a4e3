import type { Hex } from '@nembra/primitives';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';

/** Under which the wallet keeps what a site calls by an id of its own. Two sites may choose the same. */
export function toBatchId(id: string, origin = ''): Hex {
  return `0x${bytesToHex(sha256(utf8ToBytes(JSON.stringify([origin, id])))).slice(0, 32)}`;
}
