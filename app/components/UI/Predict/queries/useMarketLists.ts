import type { GetMarketsParams, ListMarketsParams, MarketPage, PredictMarketRecord } from '@nembra/predict-controller';
import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { looksLikeItsParent } from '../feeds/marketFilters';
import { normalizeMarketListParams } from './normalizeMarketListParams';

const STALE_MS = 10_000;
const NONE: PredictMarketRecord[] = [];

/**
 * Joins pages of markets into one list. Removes duplicates of markets that moved to another page, and markets that
 * belong to a game, which are shown on the game's page.
 */
function usePages(queryKey: readonly unknown[], read: (afterCursor?: string) => Promise<MarketPage>, enabled: boolean) {
  const query = useInfiniteQuery({
    queryKey,
    queryFn: ({ pageParam }) => read(pageParam),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ nextCursor }) => nextCursor || undefined,
    staleTime: STALE_MS,
    enabled,
  });
  const { data } = query;
  const markets = useMemo(() => {
    if (!data) return NONE;
    const found = data.pages.flatMap((page) => page.markets).filter((market) => !looksLikeItsParent(market));
    return [...new Map(found.map((market) => [market.id, market])).values()];
  }, [data]);
  return { ...query, markets, pageCount: data?.pages.length ?? 0 };
}

/** The markets that match the filters, page by page. */
export function usePredictMarketList(params: ListMarketsParams, { enabled = true }: { enabled?: boolean } = {}) {
  const { markets, pageCount, isLoading, error, refetch, fetchNextPage, hasNextPage, isFetchingNextPage } = usePages(
    ['predict', 'marketList', normalizeMarketListParams(params)],
    (afterCursor) => EngineHolder.context.PredictController.listMarkets({ ...params, afterCursor }),
    enabled,
  );
  return { markets, pageCount, isLoading, error, refetch, fetchNextPage, hasNextPage, isFetchingNextPage };
}

export type PredictMarketDataOptions = Pick<GetMarketsParams, 'category' | 'customQueryParams'> & {
  pageSize?: number;
  enabled?: boolean;
  /** Filters or sorts the loaded markets. */
  refine?: (markets: PredictMarketRecord[]) => PredictMarketRecord[];
};

/** The markets of a category, page by page. */
export function usePredictMarketData({
  category,
  customQueryParams,
  pageSize: limit,
  enabled = true,
  refine,
}: PredictMarketDataOptions) {
  const params = { category, customQueryParams, limit };
  const { markets, pageCount, isFetching, isLoading, error, refetch, ...pages } = usePages(
    ['predict', 'marketData', params],
    (afterCursor) => EngineHolder.context.PredictController.getMarkets({ ...params, afterCursor }),
    enabled,
  );
  const { fetchNextPage, hasNextPage, isFetchingNextPage } = pages;
  const marketData = useMemo(() => refine?.(markets) ?? markets, [markets, refine]);
  return {
    marketData,
    pageCount,
    isFetching,
    isLoading,
    error,
    refetch,
    fetchNextPage,
    hasNextPage,
    isFetchingNextPage,
  };
}

const selectFound = ({ markets }: { markets: PredictMarketRecord[] }) =>
  markets.filter((market) => !looksLikeItsParent(market));

/** The markets that match a search text. */
export function usePredictSearch(words: string) {
  const q = words.trim();
  const { data, isLoading, error, refetch } = useQuery({
    queryKey: ['predict', 'search', q],
    queryFn: () => EngineHolder.context.PredictController.searchMarkets({ q }),
    select: selectFound,
    staleTime: STALE_MS,
    enabled: q !== '',
  });
  return { markets: data ?? NONE, isLoading, error, refetch };
}
