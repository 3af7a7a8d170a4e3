import { VornApiError, type VornPublicConfig, type VornWalletSession } from '@nembra/vorn-protocol';
import { useIsFocused } from '@react-navigation/native';
import { useInfiniteQuery } from '@tanstack/react-query';
import {
  getVornQueryScope,
  useVornQuery,
  useVornScopeChange,
  type VornQuerySubject,
} from '~/components/UI/VornProgramme';
import { withRestoredVornSession, withVornReadTimeout } from '~/util/vorn';
import { getVornDailyPoolRecordsPage, getVornEarningsSummary } from '~/util/vorn/earning';

export type VornLedgerPage<Item> = { items: Item[]; nextCursor?: string | null; ledgerRefreshing?: boolean };
export type VornLedgerLoader<Item> = (
  config: VornPublicConfig,
  session: VornWalletSession,
  query: { cursor?: string },
) => Promise<VornLedgerPage<Item>>;

const FRESH_MS = 15_000;
const NEWEST_POOL_VERSION = 5;

/** The programme's payments to the wallet so far. Private points have their own account. */
export const useVornEarnings = (subject: VornQuerySubject) =>
  useVornQuery(subject, 'earnings', (config, session) => getVornEarningsSummary(config, session), {
    enabled: subject.config.accountingMode !== 'PRIVATE_POINTS',
  });

/** One ledger, page by page. Duplicate entries are removed, and a repeated cursor ends the list. */
export function useVornLedgerPage<Item extends { id: string }>(
  subject: VornQuerySubject,
  kind: string,
  loader: VornLedgerLoader<Item>,
) {
  const { config, wallet, isConnected } = subject;
  const result = useInfiniteQuery({
    queryKey: ['vorn', 'ledger', kind, ...getVornQueryScope(subject)],
    queryFn: ({ pageParam: cursor }) =>
      withVornReadTimeout(() =>
        withRestoredVornSession(wallet, config.chainId, (session) => loader(config, session, { cursor })),
      ),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ nextCursor }, _pages, _last, cursors) =>
      nextCursor && !cursors.includes(nextCursor) ? nextCursor : undefined,
    staleTime: FRESH_MS,
    enabled: isConnected,
    subscribed: useIsFocused(),
  });
  const isOutdated = useVornScopeChange(result.error);
  const pages = isOutdated ? undefined : result.data?.pages;
  const items = pages && [...new Map(pages.flatMap((page) => page.items.map((item) => [item.id, item]))).values()];
  const { isError, isFetching, isFetchingNextPage, hasNextPage, refetch, fetchNextPage } = result;
  return {
    items,
    isIndexing: pages?.some(({ ledgerRefreshing }) => ledgerRefreshing) ?? false,
    hasMore: hasNextPage,
    isLoadingMore: isFetchingNextPage,
    loadMore: () => fetchNextPage(),
    isError,
    isFetching,
    refetch,
  };
}

export const loadVornPoolLedgerPage: VornLedgerLoader<
  Awaited<ReturnType<typeof getVornDailyPoolRecordsPage>>['items'][number]
> = async ({ dailyPoolVersion: version, dailyPoolAddress, businessEpoch, chainId }, session, { cursor }) => {
  if (version !== NEWEST_POOL_VERSION || !dailyPoolAddress || !businessEpoch) {
    throw new VornApiError('VORN pool scope is unavailable');
  }
  const scope = { version, chainId, contractAddress: dailyPoolAddress, businessEpoch, newBusinessOnly: true };
  const page = await getVornDailyPoolRecordsPage(scope, session, { cursor });
  return { ...page, nextCursor: page.nextCursor ?? null };
};

export const useVornPoolLedger = (subject: VornQuerySubject) =>
  useVornLedgerPage(subject, 'POOL_ACTIVITY', loadVornPoolLedgerPage);
