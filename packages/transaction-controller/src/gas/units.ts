import { type Hex, toHex } from '@nembra/primitives';
import { parseGwei } from 'viem';

/** "1.5" gwei is "0x59682f00" wei. */
export function gweiDecimalToWeiHex(gwei: string): Hex {
  return toHex(parseGwei(gwei));
}
