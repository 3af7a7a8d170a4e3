import { secp256k1 } from '@noble/curves/secp256k1';

/** The library's default window of 8 blocks the phone more than twice as long before the first key. */
const WINDOW_BITS = 6;

let isPrepared = false;

/** Call this before anything that creates a public key or signs, with this library or one that uses it. */
export function prepareCurve(): void {
  if (!isPrepared) secp256k1.utils.precompute(WINDOW_BITS);
  isPrepared = true;
}
