import type { TransactionType } from '@nembra/transaction-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import {
  getBlockedTokensForTransactionType,
  selectNembraPayTokensFlags,
  selectPayHardwareConfig,
} from '~/selectors/featureFlagController/pay';
import { type PayToken, selectPayTokens } from '~/selectors/payTokens';
import type { RootState } from '~/store/types';
import { isHardwareAccount } from '~/util/address';
import { isTokenBlocked, type TokensByChain } from '~/util/pay';

/**
 * An account's tokens that can be exchanged to pay for a transaction of this type, most valuable first. For screens that
 * ask for the token before they create the transaction.
 */
export function useExchangeableTokens(payer: string | undefined, type: TransactionType): PayToken[] {
  const tokens = useSelector((state: RootState) => selectPayTokens(state, payer));
  const { blockedTokens } = useSelector(selectNembraPayTokensFlags);
  const isHardwareEnabled = useSelector((state: RootState) => selectPayHardwareConfig(state, type).enabled === true);
  return useMemo(() => {
    if (!payer || (isHardwareAccount(payer) && !isHardwareEnabled)) return [];
    const blocked = getBlockedTokensForTransactionType(blockedTokens, type);
    return tokens.filter((token) => canBeExchanged(token, blocked));
  }, [payer, type, tokens, blockedTokens, isHardwareEnabled]);
}

/** A token without a price cannot be exchanged. */
export const canBeExchanged = (token: PayToken, blocked: TokensByChain): boolean =>
  Boolean(token.balanceUsd) && !isTokenBlocked(token, blocked);
