import { getStrategyByName } from '../strategies/registry';
import { log } from './log';
import { type QuoteUpdate, updateQuotes } from './updateQuotes';
import { isNoOpQuote } from './values';

const STALE_AFTER_MS = 30_000;

/** Asks anew for all quotes that have grown old, one transaction after another. Fails at the end with the first failure. */
export async function refreshQuotes(update: Omit<QuoteUpdate, 'transactionData' | 'transactionId'>): Promise<void> {
  const { messenger } = update;
  const { transactionData } = messenger.call('TransactionPayController:getState');
  const failures: unknown[] = [];
  for (const [transactionId, data] of Object.entries(transactionData)) {
    const [first] = data.quotes ?? [];
    // Without quotes only those are asked again who could not be reached, as on a phone that was offline for a moment.
    if (data.isLoading || (first ? data.quotes?.every(isNoOpQuote) : !data.isUnanswered)) continue;
    // With a card order open, the purchase goes on by the quotes that it was made for.
    if (data.fiatPayment.orderId) continue;
    try {
      const chainId = first?.request.sourceChainId;
      const interval = chainId && getStrategyByName(first.strategy).getRefreshInterval?.({ chainId, messenger });
      const ageMs = Math.abs(Date.now() - (data.quotesLastUpdated ?? 0));
      if (ageMs <= (interval || STALE_AFTER_MS)) continue;
      // The records before this one took their time.
      const current = messenger.call('TransactionPayController:getState').transactionData[transactionId];
      if (!current || current.isLoading) continue;
      const isRefreshed = await updateQuotes({ ...update, transactionData: current, transactionId });
      if (isRefreshed) log('Refreshed quotes', { transactionId, strategy: first?.strategy });
    } catch (error) {
      failures.push(error);
    }
  }
  if (failures.length > 0) throw failures[0];
}
