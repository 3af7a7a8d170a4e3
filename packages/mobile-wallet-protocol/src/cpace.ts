import { ed25519, RistrettoPoint } from '@noble/curves/ed25519';
import { sha512 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils';

/**
 * The password-authenticated key exchange CPace, suite CPACE-RISTR255-SHA512 of draft-irtf-cfrg-cpace. Both sides get
 * the same key if they know the same password. An attacker can test one password in each run, and none afterwards.
 */
const NAME = utf8ToBytes('CPaceRistretto255');
const HASH_BLOCK_BYTES = 128;

/** One side's share, with its associated data. */
export type CpaceShare = { share: Uint8Array; data: Uint8Array };

/** Creates one side's share. `scalar` must stay secret. */
export function createCpaceShare(
  { password, context, sessionId }: { password: Uint8Array; context: Uint8Array; sessionId: Uint8Array },
  scalar = randomScalar(),
): { scalar: bigint; share: Uint8Array } {
  const paddingBytes = Math.max(0, HASH_BLOCK_BYTES - 1 - withLengths(password).length - withLengths(NAME).length);
  const text = withLengths(NAME, password, new Uint8Array(paddingBytes), context, sessionId);
  return { scalar, share: RistrettoPoint.hashToCurve(sha512(text)).multiply(scalar).toRawBytes() };
}

/**
 * Derives the key, which is equal on both sides if they know the same password. Throws for a share that is not a point
 * on the curve, or is the zero point.
 */
export function deriveCpaceKey({
  scalar,
  peerShare,
  sessionId,
  initiator,
  responder,
}: {
  scalar: bigint;
  peerShare: Uint8Array;
  sessionId: Uint8Array;
  initiator: CpaceShare;
  responder: CpaceShare;
}): Uint8Array {
  const peer = RistrettoPoint.fromHex(peerShare);
  if (peer.equals(RistrettoPoint.ZERO)) throw new RangeError('The share is zero');
  const common = peer.multiply(scalar).toRawBytes();
  return sha512(
    concatBytes(
      withLengths(concatBytes(NAME, utf8ToBytes('_ISK')), sessionId, common),
      withLengths(initiator.share, initiator.data),
      withLengths(responder.share, responder.data),
    ),
  );
}

/** Prefixes each part with its length, as LEB128. */
export function withLengths(...parts: Uint8Array[]): Uint8Array {
  return concatBytes(
    ...parts.flatMap((part) => {
      const length: number[] = [];
      let rest = part.length;
      for (; rest > 127; rest >>= 7) length.push((rest & 127) | 128);
      return [Uint8Array.of(...length, rest), part];
    }),
  );
}

// 32 bytes more than the group order needs, so that all values are equally likely.
function randomScalar(): bigint {
  const bytes = crypto.getRandomValues(new Uint8Array(64));
  return (BigInt(`0x${bytesToHex(bytes)}`) % (ed25519.CURVE.n - 1n)) + 1n;
}
