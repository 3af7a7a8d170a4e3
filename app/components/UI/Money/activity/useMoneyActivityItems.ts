/*
 * Combines three sources into the lists of the activity screens: the wallet's own records from the
 * store, pages of history from the back end and declined card purchases. A paged query supplies
 * the history, and a stored first page stands in until it has data. The lists are rebuilt when a
 * source changes, and an effect asks for further pages while the chosen list is short. The
 * returned object also lets a screen load more, retry, refresh and look up card data.
 */
import type { CardTransaction } from '@nembra/card-controller';
import type { MoneyHistoryPage } from '@nembra/money-account-controller';
import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { useMoneyAccountInfo } from '~/components/UI/MoneyAccount';
import { EngineHolder } from '~/core/Engine/holder';
import { selectMoneyAccountVaultConfig } from '~/selectors/moneyAccountController';
import { MoneyAccountApiDataServiceQueryKeys } from '~/util/money';
import {
  buildMoneyActivityBuckets,
  joinHistoryPages,
  type MoneyActivityBuckets,
  type MoneyActivityFilter,
} from './entries';
import { readCachedFirstPage, writeCachedFirstPage } from './firstPageCache';
import { selectMoneyTransactions } from './onchainLists';
import { useCardTransactionIndex } from './useCardTransactionIndex';

/** Maximum number of pages to load automatically until a list fills the screen. */
export const AUTO_FILL_MAX_PAGES = 10;
/**
 * A list with fewer entries than this is too short and makes the hook load another page by itself.
 */
const ENOUGH = 12;
const PAGE_SIZE = 30;

export type MoneyActivity = {
  buckets: MoneyActivityBuckets;
  /** Finds the issuer's data about a purchase by its lower-case settlement hash. */
  findCardTransaction(hash: string): CardTransaction | undefined;
  /**
   * False when a stored first page can be shown, and also without an account address, since the
   * query is then disabled.
   */
  isLoading: boolean;
  isLoadingMore: boolean;
  hasMore: boolean;
  loadMore(): void;
  /**
   * Set when the first load, a further page or a refresh fails; retry tells these cases apart.
   */
  hasFailed: boolean;
  retry(): Promise<unknown>;
  /**
   * Fetches the loaded pages again, beginning with the first.
   */
  refresh(): Promise<unknown>;
};

/** All activity of the money account. Pages are loaded until the list of `filter` fills the screen. */
export function useMoneyActivityItems(filter?: MoneyActivityFilter): MoneyActivity {
  const address = useMoneyAccountInfo().primaryMoneyAccount?.address;
  const vaultAddress = useSelector(selectMoneyAccountVaultConfig)?.boringVault;
  const onchain = useSelector(selectMoneyTransactions);
  const { bySettlementHash, declined } = useCardTransactionIndex();
  // The initialiser function limits the storage read to the first render.
  const [cached] = useState(() => readCachedFirstPage(address));

  const query = useInfiniteQuery({
    queryKey: [MoneyAccountApiDataServiceQueryKeys.FETCH_HISTORY, address, { vaultAddress, limit: PAGE_SIZE }],
    queryFn: async ({ pageParam: cursor }): Promise<MoneyHistoryPage> => {
      const options = { vaultAddress, limit: PAGE_SIZE, ...(cursor && { cursor }) };
      const page = await EngineHolder.controllerMessenger.call(
        'MoneyAccountApiDataService:fetchHistory',
        address as string,
        options,
      );
      // Only the request without a cursor returns the first page, the one that is stored for the
      // next start.
      if (!cursor) writeCachedFirstPage(address, page);
      return page;
    },
    initialPageParam: undefined as string | undefined,
    // A cursor that was already used ends the paging; otherwise a back end that repeats one would
    // have the same page loaded again and again.
    getNextPageParam: ({ nextCursor }, _pages, _cursor, seen) =>
      nextCursor && !seen.includes(nextCursor) ? nextCursor : undefined,
    enabled: address !== undefined,
    staleTime: 30_000,
  });
  const { data, hasNextPage, isFetchingNextPage, fetchNextPage, isError, isFetchNextPageError, isPending, refetch } =
    query;
  const pages = data?.pages ?? (cached ? [cached.page] : NO_PAGES);

  const buckets = useMemo(() => {
    const activities = joinHistoryPages(pages);
    // With no activities this is Infinity, which would hide everything as a floor, hence the
    // length check below. If the oldest loaded time is 1000 and a cursor remains, the floor is
    // 999: entries at 1000 stay, while own records and declined purchases from 999 or earlier wait
    // for the next page.
    const oldest = Math.min(...activities.map(({ time }) => time));
    // While more pages exist, hide entries older than the last loaded one: the list would have gaps there.
    const floor = pages.at(-1)?.nextCursor && activities.length > 0 ? oldest - 1 : undefined;
    return buildMoneyActivityBuckets(onchain, activities, floor, declined);
  }, [pages, onchain, declined]);

  const isShort = filter !== undefined && buckets[filter].length < ENOUGH;
  const count = data?.pages.length ?? 0;
  useEffect(() => {
    // Loads one page at a time: the new page changes the count and the lists, and the effect
    // checks again. An error stops it, or a failing request would be repeated without end. The
    // page limit applies only here, so loadMore can go beyond it.
    if (isShort && hasNextPage && !isFetchingNextPage && !isError && count < AUTO_FILL_MAX_PAGES) void fetchNextPage();
  }, [isShort, hasNextPage, isFetchingNextPage, isError, count, fetchNextPage]);

  return {
    buckets,
    findCardTransaction: (hash) => bySettlementHash.get(hash.toLowerCase()),
    isLoading: address !== undefined && isPending && !cached,
    isLoadingMore: isFetchingNextPage,
    hasMore: hasNextPage,
    loadMore: () => {
      if (hasNextPage && !isFetchingNextPage) void fetchNextPage();
    },
    hasFailed: isError,
    // Either a further page has failed, or the first one.
    retry: () => (data && isFetchNextPageError ? fetchNextPage() : refetch()),
    refresh: refetch,
  };
}

/**
 * A constant, so that the memo above gets the same array on each render while there are no pages.
 */
const NO_PAGES: MoneyHistoryPage[] = [];
