/** Stands for a fiat value that has no rate; views show nothing for it. */
export const TOKEN_RATE_UNDEFINED = 'tokenRateUndefined';
/** Stands for a balance and its value while the balance is on its way. */
export const TOKEN_BALANCE_LOADING = 'tokenBalanceLoading';
export const TOKEN_BALANCE_LOADING_UPPERCASE = 'TOKENBALANCELOADING';
/** Of a change in fiat. */
export const DECIMALS_TO_SHOW = 2;
export const SCROLL_TO_TOKEN_EVENT = 'scrollToToken';

/** How swaps name the coin of an EVM chain. */
export { ZERO_ADDRESS as NATIVE_SWAPS_TOKEN_ADDRESS } from '@nembra/primitives';
