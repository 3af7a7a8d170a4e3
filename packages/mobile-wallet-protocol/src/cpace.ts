import { ed25519, RistrettoPoint } from '@noble/curves/ed25519';
import { sha512 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils';

/**
 * The password-authenticated key exchange CPace, suite CPACE-RISTR255-SHA512, as draft-irtf-cfrg-cpace has it. Both sides
 * get one key if they know one password. Each run lets a stranger test a single password, and nothing can be tried later.
 */
const NAME = utf8ToBytes('CPaceRistretto255');
const HASH_BLOCK_BYTES = 128;

/** What a side sends, and what it says of itself besides. */
export type CpaceShare = { share: Uint8Array; data: Uint8Array };

/** Makes one side's share. `scalar` stays with that side. */
export function createCpaceShare(
  { password, context, sessionId }: { password: Uint8Array; context: Uint8Array; sessionId: Uint8Array },
  scalar = randomScalar(),
): { scalar: bigint; share: Uint8Array } {
  const paddingBytes = Math.max(0, HASH_BLOCK_BYTES - 1 - withLengths(password).length - withLengths(NAME).length);
  const text = withLengths(NAME, password, new Uint8Array(paddingBytes), context, sessionId);
  return { scalar, share: RistrettoPoint.hashToCurve(sha512(text)).multiply(scalar).toRawBytes() };
}

/** The key, if both knew the password. Fails for a share that is no point of the curve, or its zero. */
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

/** Each part after its length, in groups of seven bits with the lowest first. */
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

// 32 bytes more than the order has, so that no value is likelier than another.
function randomScalar(): bigint {
  const bytes = crypto.getRandomValues(new Uint8Array(64));
  return (BigInt(`0x${bytesToHex(bytes)}`) % (ed25519.CURVE.n - 1n)) + 1n;
}
