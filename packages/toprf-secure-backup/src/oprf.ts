import { invert, mod } from '@noble/curves/abstract/modular';
import { bytesToNumberBE, numberToBytesBE } from '@noble/curves/abstract/utils';
import { p256, p256_hasher } from '@noble/curves/nist';
import { hkdf } from '@noble/hashes/hkdf';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';

/**
 * The oblivious pseudorandom function of RFC 9497, suite P256-SHA256, mode OPRF: the key's holder does not learn the
 * input, and the caller does not learn the key. Here the key is split into shares, of which two are enough.
 */
const CONTEXT = concatBytes(utf8ToBytes('OPRFV1-'), Uint8Array.of(0), utf8ToBytes('-P256-SHA256'));
const SLOPE_INFO = utf8ToBytes('nembra:key-share');
const HASH_TO_GROUP = { DST: concatBytes(utf8ToBytes('HashToGroup-'), CONTEXT) };

const { ProjectivePoint } = p256;
const ORDER = p256.CURVE.n;

export type KeyShare = { node: number; share: string };
export type Evaluation = { node: number; evaluated: string };

export type RandomBytes = (length: number) => Uint8Array;

/** Hides the input with a random factor. The factor `blind` undoes it, and must not leave the phone. */
export function blind(input: Uint8Array, randomBytes: RandomBytes): { blind: bigint; blinded: string } {
  const factor = randomScalar(randomBytes);
  return { blind: factor, blinded: toHex(hashToGroup(input).multiply(factor)) };
}

/** The answer of a key's or share's holder to a hidden input. */
export function evaluate(share: string, blinded: string): string {
  return toHex(readElement(blinded).multiply(readScalar(share)));
}

/** The function's value, computed from the answers of enough nodes. */
export function finalize(input: Uint8Array, blindingFactor: bigint, evaluations: readonly Evaluation[]): Uint8Array {
  const nodes = evaluations.map(({ node }) => BigInt(node));
  const combined = evaluations
    .map(({ node, evaluated }) => readElement(evaluated).multiply(weightAtZero(BigInt(node), nodes)))
    .reduce((sum, part) => sum.add(part));
  return hashOutput(input, combined.multiply(invert(blindingFactor, ORDER)));
}

/** The function's value, computed with the whole key. */
export function evaluateAlone(input: Uint8Array, key: string): Uint8Array {
  return hashOutput(input, hashToGroup(input).multiply(readScalar(key)));
}

export function createKey(randomBytes: RandomBytes): string {
  return scalarToHex(randomScalar(randomBytes));
}

/**
 * Splits a key into shares for the nodes 1 to `count`. Any two shares are enough, and one alone reveals nothing. The
 * shares are derived from the key, so that a share which is sent again fits those of the other nodes.
 */
export function shareKey(key: string, count: number): KeyShare[] {
  const slope = randomScalar((length) => hkdf(sha256, hexToBytes(key), undefined, SLOPE_INFO, length));
  return Array.from({ length: count }, (_, index) => {
    const node = index + 1;
    return { node, share: scalarToHex(mod(readScalar(key) + slope * BigInt(node), ORDER)) };
  });
}

function hashToGroup(input: Uint8Array) {
  const { x, y } = p256_hasher.hashToCurve(input, HASH_TO_GROUP).toAffine();
  return ProjectivePoint.fromAffine({ x, y });
}

function hashOutput(input: Uint8Array, element: ReturnType<typeof readElement>): Uint8Array {
  const withLength = (bytes: Uint8Array) => concatBytes(numberToBytesBE(bytes.length, 2), bytes);
  return sha256(concatBytes(withLength(input), withLength(element.toRawBytes(true)), utf8ToBytes('Finalize')));
}

/** Whether a node's answer is a valid point. */
export function isElement(hex: string): boolean {
  try {
    readElement(hex);
    return true;
  } catch {
    return false;
  }
}

// Throws for bytes that are not a point of the curve, and for the point at infinity.
function readElement(hex: string) {
  const point = ProjectivePoint.fromHex(hexToBytes(hex));
  point.assertValidity();
  return point;
}

function toHex(point: ReturnType<typeof readElement>): string {
  return bytesToHex(point.toRawBytes(true));
}

function readScalar(hex: string): bigint {
  const scalar = bytesToNumberBE(hexToBytes(hex));
  if (scalar <= 0n || scalar >= ORDER) throw new RangeError('This is no key share');
  return scalar;
}

const scalarToHex = (scalar: bigint): string => bytesToHex(numberToBytesBE(scalar, 32));

// 16 bytes more than needed, so that all values are equally likely.
function randomScalar(randomBytes: RandomBytes): bigint {
  return (bytesToNumberBE(randomBytes(48)) % (ORDER - 1n)) + 1n;
}

/** The weight of a node's answer in the interpolation at zero. */
function weightAtZero(node: bigint, nodes: readonly bigint[]): bigint {
  if (new Set(nodes).size < 2) throw new RangeError('Two nodes have to answer');
  return nodes
    .filter((other) => other !== node)
    .reduce((weight, other) => mod(weight * other * invert(mod(other - node, ORDER), ORDER), ORDER), 1n);
}
