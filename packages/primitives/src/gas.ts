export const GWEI_DECIMALS = 9;

/** The gas of a plain payment, which is the minimum for any transaction. */
export const LEAST_GAS = 21_000n;
