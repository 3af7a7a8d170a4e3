const LOST_WEI = 1000n;

/**
 * The vault rounds to whole shares, so an amount that it reads back lacks a few wei. Adds them, so that the amount can
 * be cut to a few decimals: 1.2 ETH stay 1.2.
 */
export const undoVaultRounding = (wei: bigint) => wei + LOST_WEI;
