import { secp256k1 } from '@noble/curves/secp256k1';

/** With the library's own window of 8 a phone stands still more than twice as long before its first key. */
const WINDOW_BITS = 6;

let isPrepared = false;

/** Call it before whatever makes a public key or signs, by this library or by one that uses it. */
export function prepareCurve(): void {
  if (!isPrepared) secp256k1.utils.precompute(WINDOW_BITS);
  isPrepared = true;
}
