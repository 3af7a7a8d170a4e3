import type { CardTransaction } from '@nembra/card-controller';
import { useInfiniteQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectCardActiveProviderId, selectIsCardAuthenticated } from '~/selectors/cardController';
import { useCardCapabilities } from '../hooks/useCardCapabilities';
import { cardQueries } from '../queries/cardQueries';

const PAGE_SIZE = 50;
const NONE: CardTransaction[] = [];

/** Returns the card's payments, the latest first, page by page. */
export function useCardTransactions() {
  const providerId = useSelector(selectCardActiveProviderId);
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const capabilities = useCardCapabilities();
  const isOffered = isAuthenticated && capabilities?.supportsTransactionHistory === true;
  const query = useInfiniteQuery({
    queryKey: cardQueries.transactions.keys.list(providerId, PAGE_SIZE),
    queryFn: async ({ pageParam }) =>
      EngineHolder.context.CardController.listTransactions({
        limit: PAGE_SIZE,
        ...(pageParam !== undefined && { cursor: pageParam }),
      }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ nextCursor }, _pages, _cursor, seen) => (seen.includes(nextCursor) ? undefined : nextCursor),
    enabled: isOffered,
  });
  const { data } = query;
  const transactions = useMemo(() => {
    // A new purchase shifts the pages, so a payment can appear on two of them.
    const byId = new Map((data?.pages ?? []).flatMap(({ items }) => items.map((item) => [item.id, item] as const)));
    return data ? [...byId.values()] : NONE;
  }, [data]);
  return { ...query, transactions, isOffered };
}
