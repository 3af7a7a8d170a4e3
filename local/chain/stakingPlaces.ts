/** The staking vault, with the same address on each chain that has a pool. */
export const stakingVault = '0x57a4e57a4e57a4e57a4e57a4e57a4e57a4e50001';
export const stakingChains = [1, 560_048] as const;
