import { type Hex, toHex } from '@nembra/primitives';
import { parseGwei } from 'viem';

/** Converts gwei to wei: "1.5" becomes "0x59682f00". */
export function gweiDecimalToWeiHex(gwei: string): Hex {
  return toHex(parseGwei(gwei));
}
