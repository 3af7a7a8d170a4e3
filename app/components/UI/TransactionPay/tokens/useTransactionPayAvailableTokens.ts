import type { TransactionType } from '@nembra/transaction-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useTransactionMetadataRequest, useTransactionPayingAccount } from '~/screens/Confirmations';
import { type PayToken, selectPayTokens } from '~/selectors/payTokens';
import type { RootState } from '~/store/types';
import { isHardwareAccount } from '~/util/address';
import { isMatchingPayToken, resolveTransactionType } from '~/util/pay';
import { openTable } from '~/util/tables';
import { useTransactionPayRequiredTokens } from '../state/payData';
import { useIsQXPayHardwareEnabled, useTransactionPayBlockedTokens } from '../state/payState';
import { canBeExchanged } from './useExchangeableTokens';

const payable = openTable('pay', 'payable');

const canAlwaysPay = () => true;

function useCanPay(): (token: PayToken) => boolean {
  const transaction = useTransactionMetadataRequest();
  // These are hooks, so all are called, whatever the transaction's type.
  const byType = payable.lines().map(([type, getRule]) => [type, getRule()] as const);
  const types = byType.map(([type]) => type as TransactionType);
  const type = resolveTransactionType(transaction, types);
  return byType.find(([name]) => name === type)?.[1] ?? canAlwaysPay;
}

/** Whether the account can exchange another token for the payment. Hardware accounts may be excluded. */
export function useMayExchange(): boolean {
  const payer = useTransactionPayingAccount();
  return useIsQXPayHardwareEnabled() || !payer || !isHardwareAccount(payer);
}

/** The paying account's tokens that can pay for the transaction, sorted by value. */
export function useTransactionPayAvailableTokens(): { availableTokens: PayToken[]; hasTokens: boolean } {
  const payer = useTransactionPayingAccount();
  const tokens = useSelector((state: RootState) => selectPayTokens(state, payer));
  const blocked = useTransactionPayBlockedTokens();
  const required = useTransactionPayRequiredTokens();
  const canPay = useCanPay();
  const mayExchange = useMayExchange();

  return useMemo(() => {
    const availableTokens = tokens.filter((token) => {
      const isRequired = required?.some((needed) => isMatchingPayToken(needed, token)) ?? false;
      return canPay(token) && (isRequired || (mayExchange && canBeExchanged(token, blocked)));
    });
    return { availableTokens, hasTokens: availableTokens.length > 0 };
  }, [tokens, blocked, required, mayExchange, canPay]);
}
