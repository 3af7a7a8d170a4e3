/*
 * Loads the card issuer's transactions through the card controller and condenses them into an
 * index by settlement hash and a list of declined ones. The hook wraps this in a query keyed by
 * the active provider; the loader follows cursors from page to page within fixed limits and keeps
 * only what belongs to the money account.
 */
import type { CardTransaction } from '@nembra/card-controller';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { cardQueries } from '~/components/UI/Card';
import { MINUTE } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { selectCardActiveProviderId, selectIsCardAuthenticated } from '~/selectors/cardController';
import {
  type CardTransactionIndex,
  classifyCardTransactionsForIndex,
  isMoneyAccountCardTransaction,
} from './cardTransactions';

export const CARD_TX_INDEX_MAX_PAGES = 5;
/**
 * Five full pages of 60 give exactly 300 items, so this limit ends the loop early only if pages
 * are larger than requested.
 */
export const CARD_TX_INDEX_MAX_ITEMS = 300;
const PAGE_SIZE = 60;

/**
 * One constant object, so that memos depending on its parts do not run again on each render
 * without data.
 */
const NOTHING: CardTransactionIndex = { bySettlementHash: new Map(), declined: [] };

/** The issuer's data about purchases from the money account. Empty while the user is not signed in to the card. */
export function useCardTransactionIndex(): CardTransactionIndex {
  const providerId = useSelector(selectCardActiveProviderId);
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const { data } = useQuery({
    queryKey: cardQueries.transactions.keys.index(providerId),
    queryFn: async () => classifyCardTransactionsForIndex(await readTransactions()),
    enabled: providerId !== null && isAuthenticated,
    staleTime: 5 * MINUTE,
  });
  return data ?? NOTHING;
}

async function readTransactions(): Promise<CardTransaction[]> {
  const { CardController } = EngineHolder.context;
  // A provider without a history gives an empty index, not a failed query.
  if (!CardController.getCapabilities()?.supportsTransactionHistory) return [];
  const found: CardTransaction[] = [];
  const seen = new Set<string>();
  let cursor: string | undefined;
  for (let page = 0; page < CARD_TX_INDEX_MAX_PAGES && found.length < CARD_TX_INDEX_MAX_ITEMS; page += 1) {
    const { items, nextCursor } = await CardController.listTransactions({
      limit: PAGE_SIZE,
      ...(cursor && { cursor }),
    });
    found.push(...items);
    // A cursor that was seen before would lead through the same pages again, so it ends the loop
    // just as a missing one does.
    if (!nextCursor || seen.has(nextCursor)) break;
    seen.add(nextCursor);
    cursor = nextCursor;
  }
  // The cut comes before the filter: the limit counts all fetched transactions, so fewer may
  // remain for the money account.
  return found.slice(0, CARD_TX_INDEX_MAX_ITEMS).filter(isMoneyAccountCardTransaction);
}
