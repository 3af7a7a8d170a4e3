/*
 * Builds the selector's list from the user's tokens, the watchlist, the popular tokens and, once
 * text is typed, the search results of the swap service. Balances are merged into watched and
 * found tokens before the lists are joined, and the first occurrence of a token wins. Local lists
 * are filtered at once by the typed text, while the request uses a text that follows after a
 * pause. With basic functionality turned off, neither popular tokens nor search results are
 * requested.
 */
import type { BridgeToken } from '@nembra/bridge-controller';
import type { CaipAssetType } from '@nembra/primitives';
import { skipToken, useInfiniteQuery } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useTokenWatchlistQuery } from '~/components/UI/Watchlist';
import { MINUTE } from '~/constants/time';
import { fetchPopularBridgeTokens, searchBridgeTokens } from '~/core/Swaps';
import { useSettled } from '~/hooks/useSettled';
import { useTokensWithBalance } from '~/hooks/useTokensWithBalance';
import { selectRWAEnabledFlag } from '~/selectors/featureFlagController/rwa';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import {
  convertAPITokensToBridgeTokens,
  convertApiTokenToBridgeToken,
  findNativeSourceToken,
  normalizeEvmAssetId,
  tokenMatchesQuery,
} from '~/util/swaps';
import {
  filterOutRwaTokens,
  filterWatchlistBridgeTokens,
  getBalancesByAssetId,
  joinTokenLists,
  mergeBridgeTokensWithBalances,
  toTokensWithBalances,
} from './tokenLists';
import { usePopularTokens } from './usePopularTokens';

const TYPING_PAUSE_MS = 300;

export type SelectorTokens = {
  tokens: BridgeToken[];
  /** Whether the service offers the token itself. A search also returns unverified tokens. */
  isListed(token: BridgeToken): boolean;
  isLoading: boolean;
  /** The service did not answer, so only the user's own tokens are listed. */
  hasFailed: boolean;
  loadMore(): void;
};

/** The tokens available on the given chains: the user's own sorted by value, then popular ones. */
export function useSelectorTokens(chainIds: readonly string[], query: string): SelectorTokens {
  const held = useTokensWithBalance({ chainIds });
  const balances = useMemo(() => getBalancesByAssetId(held), [held]);
  const hasStocks = Boolean(useSelector(selectRWAEnabledFlag));
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  // Not deferred: a list that recycles its rows fails when React renders it in the background.
  const sought = query.trim();
  // Used for the request only; filtering uses `sought`, so local matches don't wait for the pause.
  const settled = useSettled(sought, TYPING_PAUSE_MS);

  // Serves both as the fallback for popular tokens and as their replacement when no request may be
  // made.
  const coins = useMemo(() => listCoins(chainIds), [chainIds]);
  // Its identity tells `usePopularTokens` when to load again, so it must change only with the
  // chains or the setting.
  const fetchTokens = useCallback(
    async (signal: AbortSignal) =>
      mayAsk ? convertAPITokensToBridgeTokens(await fetchPopularBridgeTokens({ chainIds, signal })) : coins,
    [chainIds, coins, mayAsk],
  );
  const popular = usePopularTokens({ includeAssets: coins, fetchTokens });

  // Chains and text are part of the key, so each combination has its own pages. An empty text or a
  // setting that forbids requests gives `skipToken`, and nothing is sent.
  const search = useInfiniteQuery({
    queryKey: ['bridge-token-search', chainIds, settled],
    queryFn:
      settled && mayAsk
        ? ({ pageParam, signal }) => searchBridgeTokens({ chainIds, query: settled, after: pageParam, signal })
        : skipToken,
    initialPageParam: undefined as string | undefined,
    // The cursor of the last page; undefined means there are no more.
    getNextPageParam: ({ next }) => next,
    staleTime: MINUTE,
    retry: 1,
  });
  const found = useMemo(
    () => toTokensWithBalances(search.data?.pages.flatMap(({ tokens }) => tokens) ?? [], balances),
    [search.data, balances],
  );

  const { data: watched } = useTokenWatchlistQuery(undefined, { waitsForSignIn: true });
  // An entry that can't be converted is skipped, so it does not take the rest of the watchlist
  // with it. Balances are merged before the filter, because it sorts by `tokenFiatAmount`.
  const followed = useMemo(() => {
    const tokens = (watched ?? []).flatMap(({ assetId, symbol, name, decimals }) => {
      try {
        return convertApiTokenToBridgeToken({ assetId: assetId as CaipAssetType, symbol, name, decimals });
      } catch {
        return [];
      }
    });
    return filterWatchlistBridgeTokens(mergeBridgeTokensWithBalances(tokens, balances), chainIds);
  }, [watched, balances, chainIds]);

  // Memoised, so that typing only filters the list.
  const all = useMemo(() => {
    // The order matters: a token that is both held and popular keeps its place and its balance
    // from `held`.
    const joined = joinTokenLists(held, followed, popular.popularTokens);
    return hasStocks ? joined : filterOutRwaTokens(joined);
  }, [held, followed, popular.popularTokens, hasStocks]);
  const tokens = useMemo(() => {
    if (!sought) return all;
    // The search results may still belong to an earlier text.
    const matches = (token: BridgeToken) => tokenMatchesQuery(token, sought);
    const others = found.filter(matches);
    // Local matches stay in front, so late results are added below them. If A and B match locally
    // and the service finds B and C, the list is A, B, C.
    return joinTokenLists(all.filter(matches), hasStocks ? others : filterOutRwaTokens(others));
  }, [all, found, sought, hasStocks]);

  const listedIds = useMemo(
    () => new Set(popular.popularTokens.map(({ assetId }) => assetId && normalizeEvmAssetId(assetId))),
    [popular.popularTokens],
  );
  // Also true during the typing pause, before a request has begun; otherwise the empty state would
  // flash between typing and searching.
  const isSearching = sought !== '' && mayAsk && (search.isFetching || settled !== sought);
  return {
    tokens,
    // Looks only at the popular list, so a token known from a search alone is not listed. The
    // undefined check is needed because the set itself can contain undefined, from tokens without
    // an asset id.
    isListed: ({ assetId }) => assetId !== undefined && listedIds.has(normalizeEvmAssetId(assetId)),
    isLoading: sought ? isSearching : popular.isLoading,
    hasFailed: sought !== '' && search.isError,
    // The list can reach its end repeatedly; the check keeps a second request from starting while
    // one is running.
    loadMore: () => {
      if (search.hasNextPage && !search.isFetching) void search.fetchNextPage();
    },
  };
}

/**
 * A chain without a native token in `findNativeSourceToken` is left out.
 */
const listCoins = (chainIds: readonly string[]): BridgeToken[] =>
  chainIds.flatMap((chainId) => findNativeSourceToken(chainId) ?? []);
