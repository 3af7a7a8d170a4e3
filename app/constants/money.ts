import { CHAIN_IDS } from '@nembra/primitives';
import { KUSD_TOKEN } from './kusd';

/** The symbol after amounts of the money account. */
export const MONEY_ACCOUNT_DISPLAY_SYMBOL = KUSD_TOKEN.symbol;
/** The money account's chain, which is independent of the flags. */
export const MONEY_ACCOUNT_CHAIN_ID = CHAIN_IDS.MONAD;

// The token of the money account that the card spends.
export const MONEY_ACCOUNT_DELEGATION_NETWORK = 'monad';
export const MONEY_ACCOUNT_DELEGATION_CAIP_CHAIN_ID = 'eip155:143';
export const MONEY_ACCOUNT_DELEGATION_TOKEN_KEY = 'vkusd';
