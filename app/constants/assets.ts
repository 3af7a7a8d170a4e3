/** Marks a fiat value without a rate. Views show nothing for it. */
export const TOKEN_RATE_UNDEFINED = 'tokenRateUndefined';
/** Marks a balance and its value while the balance is loading. */
export const TOKEN_BALANCE_LOADING = 'tokenBalanceLoading';
export const TOKEN_BALANCE_LOADING_UPPERCASE = 'TOKENBALANCELOADING';
/** The number of decimals of a change in fiat. */
export const DECIMALS_TO_SHOW = 2;
export const SCROLL_TO_TOKEN_EVENT = 'scrollToToken';

/** The address that swaps use for an EVM chain's native coin. */
export { ZERO_ADDRESS as NATIVE_SWAPS_TOKEN_ADDRESS } from '@nembra/primitives';
