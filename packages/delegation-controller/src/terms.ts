import type { Hex } from '@nembra/primitives';
import { encodePacked } from 'viem';

export function createLimitedCallsTerms({ limit }: { limit: number }): Hex {
  return encodePacked(['uint256'], [BigInt(limit)]);
}

/** In seconds; 0 sets no limit. */
export function createTimestampTerms({
  afterThreshold,
  beforeThreshold,
}: {
  afterThreshold: number;
  beforeThreshold: number;
}): Hex {
  return encodePacked(['uint128', 'uint128'], [BigInt(afterThreshold), BigInt(beforeThreshold)]);
}
