const STEP_WEI = 10_000n;

/**
 * The vault rounds to whole shares, so an amount that it reads back lacks a few wei. Rounds it, so that it can be cut to
 * a few decimals: 1.2 ETH stay 1.2.
 */
export const undoVaultRounding = (wei: bigint) => ((wei + STEP_WEI / 2n) / STEP_WEI) * STEP_WEI;
