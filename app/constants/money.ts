import { CHAIN_IDS } from '@nembra/primitives';
import { KUSD_TOKEN } from './kusd';

/** Stands after amounts of the money account. */
export const MONEY_ACCOUNT_DISPLAY_SYMBOL = KUSD_TOKEN.symbol;
/** Where the money account lies, whatever the flags say. */
export const MONEY_ACCOUNT_CHAIN_ID = CHAIN_IDS.MONAD;

// What the card spends of the money account.
export const MONEY_ACCOUNT_DELEGATION_NETWORK = 'monad';
export const MONEY_ACCOUNT_DELEGATION_CAIP_CHAIN_ID = 'eip155:143';
export const MONEY_ACCOUNT_DELEGATION_TOKEN_KEY = 'vkusd';
