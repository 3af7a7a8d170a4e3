/** The protocol's base cost of a transaction, and the whole cost of a plain transfer to an account without code. */
export const INTRINSIC_GAS = 21_000;
export const FIXED_GAS = '0x5208';

/** The highest share of a block, in percent, that a buffered estimate may reach. */
export const MAX_GAS_BLOCK_PERCENT = 90;
