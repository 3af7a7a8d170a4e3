import { type Hex, isSameHex } from '@nembra/primitives';
import type {
  TransactionPayPaymentToken,
  TransactionPayQuoteRequest,
  TransactionPayRequiredToken,
  TransactionPaySourceAmount,
} from '../types';
import { log } from './log';

/** The fields that all requests of one transaction share. */
type Shared = Pick<TransactionPayQuoteRequest, 'atomic' | 'from' | 'isMaxAmount' | 'paymentOverride' | 'refundTo'> & {
  isHyperliquidSource?: boolean;
  isPolymarketDepositWallet?: boolean;
  sourceAmounts: readonly TransactionPaySourceAmount[];
  transactionId: string;
};

export type QuoteRequestInputs = Shared & {
  isPostQuote?: boolean;
  paymentToken: TransactionPayPaymentToken | undefined;
  tokens: readonly TransactionPayRequiredToken[];
};

/** One request for each required token that has to be paid for. */
export function buildQuoteRequests({
  isPostQuote,
  paymentToken,
  tokens,
  ...shared
}: QuoteRequestInputs): TransactionPayQuoteRequest[] {
  if (!paymentToken) return [];
  if (isPostQuote) return buildPostQuoteRequests({ ...shared, destinationToken: paymentToken });
  const { atomic, from, isMaxAmount, paymentOverride, refundTo, sourceAmounts, transactionId } = shared;
  const requests = sourceAmounts.flatMap(({ sourceAmountRaw, targetTokenAddress }): TransactionPayQuoteRequest[] => {
    const token = tokens.find(({ address }) => address === targetTokenAddress);
    if (!token) return [];
    return [
      {
        atomic,
        from,
        isMaxAmount,
        paymentOverride,
        refundTo,
        sourceBalanceRaw: paymentToken.balanceRaw,
        sourceChainId: paymentToken.chainId,
        sourceTokenAddress: paymentToken.address,
        sourceTokenAmount: sourceAmountRaw,
        targetAmountMinimum: token.allowUnderMinimum ? '0' : token.amountRaw,
        targetChainId: token.chainId,
        targetTokenAddress: token.address,
      },
    ];
  });
  if (requests.length === 0) log('No quote requests', { transactionId });
  return requests;
}

/** Requests the conversion of what the transaction delivers into the destination token. */
export function buildPostQuoteRequests({
  destinationToken,
  sourceAmounts,
  transactionId,
  ...shared
}: Shared & { destinationToken: { address: Hex; chainId: Hex } }): TransactionPayQuoteRequest[] {
  const amount = sourceAmounts.find(({ targetTokenAddress }) =>
    isSameHex(targetTokenAddress, destinationToken.address),
  );
  if (!amount?.sourceBalanceRaw || !amount.sourceChainId || !amount.sourceTokenAddress) {
    log('No valid source amount found for post-quote request', { transactionId });
    return [];
  }
  const request: TransactionPayQuoteRequest = {
    ...shared,
    isPostQuote: true,
    sourceBalanceRaw: amount.sourceBalanceRaw,
    sourceChainId: amount.sourceChainId,
    sourceTokenAddress: amount.sourceTokenAddress,
    sourceTokenAmount: amount.sourceAmountRaw,
    targetAmountMinimum: '0',
    targetChainId: destinationToken.chainId,
    targetTokenAddress: destinationToken.address,
  };
  log('Post-quote request built', { transactionId, request });
  return [request];
}
