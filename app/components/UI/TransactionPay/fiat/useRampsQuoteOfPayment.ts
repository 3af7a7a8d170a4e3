/*
 * Picks the purchase details out of the first quote, provided that it is a fiat one. The reading
 * itself is a plain function, so code outside rendering can use it too.
 */
import { formatAddressToAssetId } from '@nembra/primitives';
import type { FiatQuote, TransactionPayQuote } from '@nembra/transaction-pay-controller';
import { useTransactionPayQuotes } from '../state/payData';

/** The present quote for buying the coin that pays. */
export function useRampsQuoteOfPayment() {
  const [quote] = useTransactionPayQuotes() ?? [];
  // The strategy check is what justifies the cast.
  return quote?.strategy === 'fiat' ? readPurchase(quote as TransactionPayQuote<FiatQuote>) : undefined;
}

export function readPurchase({ original: { rampsQuote }, request }: TransactionPayQuote<FiatQuote>) {
  const { from, sourceChainId, sourceTokenAddress } = request;
  const assetId = formatAddressToAssetId(sourceTokenAddress, sourceChainId) ?? '';
  return { rampsQuote, assetId, chainId: sourceChainId, walletAddress: from };
}
