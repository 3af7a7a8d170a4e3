import type { CardFundingToken } from '@nembra/card-controller';
import { MONEY_ACCOUNT_DELEGATION_CAIP_CHAIN_ID, MONEY_ACCOUNT_DELEGATION_TOKEN_KEY } from '~/constants/money';

/** Whether a card's funding token is the money account's, that is, shares of its vault. */
export const isMoneyAccountEntry = ({
  caipChainId,
  symbol,
}: Pick<CardFundingToken, 'caipChainId' | 'symbol'>): boolean =>
  caipChainId === MONEY_ACCOUNT_DELEGATION_CAIP_CHAIN_ID && symbol.toLowerCase() === MONEY_ACCOUNT_DELEGATION_TOKEN_KEY;
