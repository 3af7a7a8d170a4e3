import type { Hex } from '@nembra/primitives';
import type { TransactionPayData, TransactionPayFiatPayment } from '@nembra/transaction-pay-controller';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectTransactionPayDataById } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';

// What the pay controller knows of the transaction that is being confirmed. All give nothing while it knows nothing.

export const useTransactionPayRequiredTokens = () => usePayField('tokens');
export const useTransactionPaySourceAmounts = () => usePayField('sourceAmounts');
export const useTransactionPayQuotes = () => usePayField('quotes');
export const useTransactionPayQuotesLastUpdated = () => usePayField('quotesLastUpdated');
export const useTransactionPayTotals = () => usePayField('totals');
export const useTransactionPayIsMaxAmount = () => usePayField('isMaxAmount');
export const useTransactionPayIsPostQuote = () => usePayField('isPostQuote');
/** A special source of funds, in place of one of the user's accounts. */
export const useTransactionPayOverride = () => usePayField('paymentOverride');
export const useTransactionPayFiatPayment = (): TransactionPayFiatPayment | undefined => usePayField('fiatPayment');
export const useIsTransactionPayLoading = () => usePayField('isLoading') ?? false;

export type PayTokenChoice = { address: string; chainId: string; symbol?: string; decimals?: number };

/** What pays, or what a withdrawal arrives as, and the way to change it. */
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
        // The wallet knows nothing of a token that nobody has held here.
        tokenInfo: symbol !== undefined && decimals !== undefined ? { symbol, decimals } : undefined,
      });
    },
    [transactionId],
  );
  return { payToken, setPayToken };
}

/** For who reports how long a price took: what pays, whether it is still being asked for, and what came of it. */
export function useTransactionPayQuoteState() {
  const { payToken } = useTransactionPayToken();
  return { payToken, isLoading: useIsTransactionPayLoading(), totals: useTransactionPayTotals() };
}

function usePayField<Field extends keyof TransactionPayData>(field: Field): TransactionPayData[Field] | undefined {
  const transactionId = useTransactionMetadataRequest()?.id;
  return useSelector((state: RootState) => selectTransactionPayDataById(state, transactionId)?.[field]);
}
