import { decode, getCodec } from '@ensdomains/content-hash';
import type { Hex } from '@nembra/primitives';

/** `type` tells where the contents lie: "ipfs-ns", "ipns-ns" or "swarm-ns", or some place that the wallet cannot reach. */
export type EnsContent = { type: string; hash: string };

/** Longer than any that leads somewhere. */
const MAX_LENGTH = 1_000;

/** Nothing for a record that its owner has filled with something else. */
export function readContentHash(contentHash: Hex): EnsContent | undefined {
  if (contentHash.length > MAX_LENGTH) return undefined;
  try {
    const hash = decode(contentHash);
    // It becomes part of an address.
    return /^[\w.-]+$/.test(hash) ? { type: `${getCodec(contentHash)}-ns`, hash } : undefined;
  } catch {
    return undefined;
  }
}
