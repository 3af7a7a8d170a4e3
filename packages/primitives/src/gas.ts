export const GWEI_DECIMALS = 9;

/** What a plain payment uses, and no transaction less. */
export const LEAST_GAS = 21_000n;
