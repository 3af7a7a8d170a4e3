import { cleanLabel, isHex } from '@nembra/primitives';
import { decodeAbiParameters, hexToString } from 'viem';

// Each gives nothing for an answer that is not what was asked for.

/** The first word of a contract's answer. */
export function decodeWholeNumber(answer: unknown): bigint | undefined {
  return isHex(answer) && answer.length >= 66 ? BigInt(answer.slice(0, 66)) : undefined;
}

export function decodeDecimals(answer: unknown): number | undefined {
  const decimals = decodeWholeNumber(answer);
  return decimals !== undefined && decimals <= 255n ? Number(decimals) : undefined;
}

/** A name or a symbol. Early tokens give it as one word of bytes. */
export function decodeLabel(answer: unknown): string | undefined {
  if (!isHex(answer)) return undefined;
  try {
    const text = answer.length === 66 ? hexToString(answer) : decodeAbiParameters([{ type: 'string' }], answer)[0];
    return cleanLabel(text) || undefined;
  } catch {
    return undefined;
  }
}
