import type { FeedPage } from '@nembra/social-controllers';
import { type InfiniteData, useInfiniteQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectSocialLeaderboardPerpsEnabled } from '~/selectors/socialLeaderboard';
import type { TypeFilter } from '../leaderboard/filters';
import { FEED_CAIP2_CHAINS, type FeedRow, groupByDay, matchesTypeFilter, toFeedRows } from './feedRows';

/** The traders whose trades the feed shows. */
export const FEED_AUDIENCES = ['following', 'all'] as const;
export type FeedAudience = (typeof FEED_AUDIENCES)[number];

export const FEED_QUERY_NAME = 'SocialService:fetchFeed';
const PAGE_SIZE = 30;
const NO_ROWS: FeedRow[] = [];
const SPOT_CHAINS = FEED_CAIP2_CHAINS.filter((chain) => chain !== 'eip155:999');

type Pages = InfiniteData<FeedPage, string | undefined>;

/** The traders' trades by day, the latest first. More are loaded page by page. */
export function useTraderFeed(audience: FeedAudience, filter: TypeFilter) {
  const queryClient = useQueryClient();
  const hasPerps = useSelector(selectSocialLeaderboardPerpsEnabled);
  const queryKey = useMemo(() => {
    const chains = hasPerps ? FEED_CAIP2_CHAINS : SPOT_CHAINS;
    return [FEED_QUERY_NAME, { scope: audience, chains, limit: PAGE_SIZE }];
  }, [audience, hasPerps]);
  const { data, isPending, isError, isRefetchError, hasNextPage, isFetchingNextPage, fetchNextPage, refetch } =
    useInfiniteQuery<FeedPage, Error, Pages, readonly unknown[], string | undefined>({
      queryKey,
      initialPageParam: undefined,
      getNextPageParam: (page, _pages, _cursor, seen) => {
        const next = page.pagination?.olderCursor ?? undefined;
        // A cursor that was used before would cause an endless loop.
        return seen.includes(next) ? undefined : next;
      },
    });

  const rows = useMemo(() => (data ? toFeedRows(data.pages.flatMap(({ items }) => items ?? [])) : NO_ROWS), [data]);
  const sections = useMemo(
    () => groupByDay(rows.filter((row) => (hasPerps || row.type === 'spot') && matchesTypeFilter(row, filter))),
    [rows, filter, hasPerps],
  );

  /** Only the newest page is reloaded; older ones load again as the user scrolls. */
  const refresh = useCallback(async () => {
    queryClient.setQueryData<Pages>(
      queryKey,
      (known) => known && { pages: known.pages.slice(0, 1), pageParams: known.pageParams.slice(0, 1) },
    );
    await refetch();
  }, [queryClient, queryKey, refetch]);

  return {
    rows,
    sections,
    isLoading: isPending,
    hasFailed: isError && rows.length === 0,
    isStale: isRefetchError && rows.length > 0,
    hasNextPage,
    isLoadingMore: isFetchingNextPage,
    loadMore: () => void (hasNextPage && !isFetchingNextPage && fetchNextPage()),
    refresh,
  };
}
