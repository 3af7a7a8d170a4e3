import type { Hex } from '@nembra/primitives';

/** The format that the exchange expects. */
export const splitSignature = (signature: Hex) => ({
  r: signature.slice(0, 66),
  s: `0x${signature.slice(66, 130)}`,
  v: Number.parseInt(signature.slice(130, 132), 16),
});
