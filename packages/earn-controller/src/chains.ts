/**
 * The chains of the earn service, by decimal id. The `ChainId` of the network controller has the hex ids of built-in
 * networks.
 */
export const ChainId = {
  ETHEREUM: 1,
  HOODI: 560_048,
  TRON_MAINNET: 728_126_428,
  TRON_NILE: 3_448_148_188,
  TRON_SHASTA: 2_494_104_990,
} as const;

/** The first one replaces any chain without a pool. */
export const POOLED_STAKING_CHAINS: readonly number[] = [ChainId.ETHEREUM, ChainId.HOODI];

const LENDING_CHAINS: readonly number[] = [ChainId.ETHEREUM, 10, 56, 137, 8453, 42_161, 43_114, 59_144];

/** Whether the chain has a staking pool, by its decimal id. */
export function isSupportedPooledStakingChain(chainId: number): boolean {
  return POOLED_STAKING_CHAINS.includes(chainId);
}

/** Whether tokens can be lent on the chain, by its decimal id. */
export function isSupportedLendingChain(chainId: number): boolean {
  return LENDING_CHAINS.includes(chainId);
}
