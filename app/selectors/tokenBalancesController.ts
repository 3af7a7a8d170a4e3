/*
 * Exposes the token balances and tells whether any account holds a token.
 */
import { createSelector } from 'reselect';
import { getTokenBalancesControllerTokenBalances } from './assets/views';

export const selectTokensBalances = getTokenBalancesControllerTokenBalances;

/**
 * Flattens accounts and chains, stopping at the first balance other than 0x0.
 */
export const selectHasAnyNonZeroTokenBalance = createSelector([selectTokensBalances], (accounts) =>
  Object.values(accounts)
    .flatMap((chains) => Object.values(chains))
    .some((balances) => Object.values(balances).some((balance) => balance !== '0x0')),
);
