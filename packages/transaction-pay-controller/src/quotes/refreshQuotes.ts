import { isYoungerThan } from '@nembra/controller-host';
import { getStrategyByName } from '../strategies/registry';
import { log } from './log';
import { type QuoteUpdate, updateQuotes } from './updateQuotes';
import { isNoOpQuote } from './values';

const STALE_AFTER_MS = 30_000;

/** Refreshes all quotes that are too old, one transaction after another. Throws the first failure at the end. */
export async function refreshQuotes(update: Omit<QuoteUpdate, 'transactionData' | 'transactionId'>): Promise<void> {
  const { messenger } = update;
  const { transactionData } = messenger.call('TransactionPayController:getState');
  const failures: unknown[] = [];
  for (const [transactionId, data] of Object.entries(transactionData)) {
    const [first] = data.quotes ?? [];
    // A payment without quotes is retried only if no provider could be reached, for example while offline.
    if (data.isLoading || (first ? data.quotes?.every(isNoOpQuote) : !data.isUnanswered)) continue;
    // With an open card order, the purchase keeps the quotes that it was made with.
    if (data.fiatPayment.orderId) continue;
    try {
      const chainId = first?.request.sourceChainId;
      const interval = chainId && getStrategyByName(first.strategy).getRefreshInterval?.({ chainId, messenger });
      if (isYoungerThan(interval || STALE_AFTER_MS, data.quotesLastUpdated ?? 0)) continue;
      // The state may have changed while earlier records were refreshed.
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
