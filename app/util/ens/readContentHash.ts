import { decode, getCodec } from '@ensdomains/content-hash';
import type { Hex } from '@nembra/primitives';

/** `type` is the storage network: "ipfs-ns", "ipns-ns", "swarm-ns", or one that the wallet cannot load from. */
export type EnsContent = { type: string; hash: string };

/** In characters; every valid content hash is shorter. */
const MAX_LENGTH = 1_000;

/** Undefined if the ENS record holds no valid content hash. */
export function readContentHash(contentHash: Hex): EnsContent | undefined {
  if (contentHash.length > MAX_LENGTH) return undefined;
  try {
    const hash = decode(contentHash);
    // The hash becomes part of a URL, so it must contain no special characters.
    return /^[\w.-]+$/.test(hash) ? { type: `${getCodec(contentHash)}-ns`, hash } : undefined;
  } catch {
    return undefined;
  }
}
