import type { Hex } from '@nembra/primitives';
import type { TransactionPayData, TransactionPayFiatPayment } from '@nembra/transaction-pay-controller';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectTransactionPayDataById } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';

// The pay controller's data of the current transaction. All of these return undefined if there are none.

export const useTransactionPayRequiredTokens = () => usePayField('tokens');
export const useTransactionPaySourceAmounts = () => usePayField('sourceAmounts');
export const useTransactionPayQuotes = () => usePayField('quotes');
export const useTransactionPayQuotesLastUpdated = () => usePayField('quotesLastUpdated');
export const useTransactionPayTotals = () => usePayField('totals');
export const useTransactionPayIsMaxAmount = () => usePayField('isMaxAmount');
export const useTransactionPayIsPostQuote = () => usePayField('isPostQuote');
/** A special source of funds that replaces the user's accounts. */
export const useTransactionPayOverride = () => usePayField('paymentOverride');
export const useTransactionPayFiatPayment = (): TransactionPayFiatPayment | undefined => usePayField('fiatPayment');
export const useIsTransactionPayLoading = () => usePayField('isLoading') ?? false;

export type PayTokenChoice = { address: string; chainId: string; symbol?: string; decimals?: number };

/** The token that pays, or in which a withdrawal is received, with a function to change it. */
export function useTransactionPayToken() {
  const transactionId = useTransactionMetadataRequest()?.id;
  const payToken = usePayField('paymentToken');
  const setPayToken = useCallback(
    ({ address, chainId, symbol, decimals }: PayTokenChoice) => {
      if (!transactionId) return;
      Engine.context.TransactionPayController.updatePaymentToken({
        transactionId,
        tokenAddress: address as Hex,
        chainId: chainId as Hex,
        // The wallet has no data of a token that the user has never held.
        tokenInfo: symbol !== undefined && decimals !== undefined ? { symbol, decimals } : undefined,
      });
    },
    [transactionId],
  );
  return { payToken, setPayToken };
}

/** For analytics on quote times: the paying token, whether quotes are loading, and the result. */
export function useTransactionPayQuoteState() {
  const { payToken } = useTransactionPayToken();
  return { payToken, isLoading: useIsTransactionPayLoading(), totals: useTransactionPayTotals() };
}

function usePayField<Field extends keyof TransactionPayData>(field: Field): TransactionPayData[Field] | undefined {
  const transactionId = useTransactionMetadataRequest()?.id;
  return useSelector((state: RootState) => selectTransactionPayDataById(state, transactionId)?.[field]);
}
