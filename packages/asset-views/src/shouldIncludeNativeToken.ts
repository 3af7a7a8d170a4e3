import type { Hex } from '@nembra/primitives';

// Tempo has no coin of its own; its nodes answer every balance with one made-up number.
const CHAINS_WITHOUT_COIN: readonly string[] = ['0x1079', '0xa5bf'];

export function shouldIncludeNativeToken(chainId: Hex): boolean {
  return !CHAINS_WITHOUT_COIN.includes(chainId);
}
