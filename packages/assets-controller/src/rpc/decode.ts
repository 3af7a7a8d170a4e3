import { cleanLabel, isHex } from '@nembra/primitives';
import { decodeAbiParameters, hexToString } from 'viem';

// The decoders return undefined for a malformed result.

/** The first word of a contract's result. */
export function decodeWholeNumber(answer: unknown): bigint | undefined {
  return isHex(answer) && answer.length >= 66 ? BigInt(answer.slice(0, 66)) : undefined;
}

export function decodeDecimals(answer: unknown): number | undefined {
  const decimals = decodeWholeNumber(answer);
  return decimals !== undefined && decimals <= 255n ? Number(decimals) : undefined;
}

/** A name or a symbol. Early tokens return it as a bytes32 value. */
export function decodeLabel(answer: unknown): string | undefined {
  if (!isHex(answer)) return undefined;
  try {
    const text = answer.length === 66 ? hexToString(answer) : decodeAbiParameters([{ type: 'string' }], answer)[0];
    return cleanLabel(text) || undefined;
  } catch {
    return undefined;
  }
}
