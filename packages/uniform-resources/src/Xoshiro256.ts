import { sha256 } from '@noble/hashes/sha2';

const rotateLeft = (value: bigint, bits: bigint) => BigInt.asUintN(64, (value << bits) | (value >> (64n - bits)));

/** A pseudorandom generator that produces the same numbers on both devices. Never use it for secrets. */
export class Xoshiro256 {
  #state: [bigint, bigint, bigint, bigint];

  constructor(seed: Uint8Array) {
    const digest = new DataView(sha256(seed).slice().buffer);
    const word = (place: number) => (BigInt(digest.getUint32(place)) << 32n) | BigInt(digest.getUint32(place + 4));
    this.#state = [word(0), word(8), word(16), word(24)];
  }

  /** From 0 (inclusive) to 1 (exclusive). */
  nextFraction(): number {
    return Number(this.#next()) / 2 ** 64;
  }

  /** An integer from 0 up to, but not including, the limit. */
  nextBelow(limit: number): number {
    return Math.min(Math.floor(this.nextFraction() * limit), limit - 1);
  }

  #next(): bigint {
    let [a, b, c, d] = this.#state;
    const result = BigInt.asUintN(64, rotateLeft(BigInt.asUintN(64, b * 5n), 7n) * 9n);
    const shifted = BigInt.asUintN(64, b << 17n);
    c ^= a;
    d ^= b;
    b ^= c;
    a ^= d;
    c ^= shifted;
    d = rotateLeft(d, 45n);
    this.#state = [a, b, c, d];
    return result;
  }
}
