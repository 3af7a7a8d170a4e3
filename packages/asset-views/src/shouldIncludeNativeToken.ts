import type { Hex } from '@nembra/primitives';

// Tempo has no native coin. Its nodes return a constant for every balance.
const CHAINS_WITHOUT_COIN: readonly string[] = ['0x1079', '0xa5bf'];

export function shouldIncludeNativeToken(chainId: Hex): boolean {
  return !CHAINS_WITHOUT_COIN.includes(chainId);
}
