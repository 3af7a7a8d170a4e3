import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useTransactionPayingAccount } from '~/screens/Confirmations';
import type { RootState } from '~/store/types';
import { isHardwareAccount } from '~/util/address';
import { isMatchingPayToken, isTokenBlocked } from '~/util/pay';
import { useTransactionPayRequiredTokens } from '../state/payData';
import { useIsQXPayHardwareEnabled, useTransactionPayBlockedTokens } from '../state/payState';
import { type PayToken, selectPayTokens } from './selectPayTokens';

/** What the paying account has that can pay for the transaction, the dearest first. */
export function useTransactionPayAvailableTokens(): { availableTokens: PayToken[]; hasTokens: boolean } {
  const payer = useTransactionPayingAccount();
  const tokens = useSelector((state: RootState) => selectPayTokens(state, payer));
  const blocked = useTransactionPayBlockedTokens();
  const required = useTransactionPayRequiredTokens();
  const mayExchange = useIsQXPayHardwareEnabled() || !payer || !isHardwareAccount(payer);

  return useMemo(() => {
    const availableTokens = tokens.filter((token) => {
      const isRequired = required?.some((needed) => isMatchingPayToken(needed, token)) ?? false;
      // Nobody exchanges what has no price.
      return isRequired || (mayExchange && Boolean(token.balanceUsd) && !isTokenBlocked(token, blocked));
    });
    return { availableTokens, hasTokens: availableTokens.length > 0 };
  }, [tokens, blocked, required, mayExchange]);
}
