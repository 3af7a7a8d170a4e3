import type { MarketData } from '@nembra/api-platform-client';
import { isCaipAssetType } from '@nembra/primitives';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { describeTokenAssetQuery } from '~/components/UI/TokenSecurity';
import { MINUTE } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectTokenWatchlistEnabled } from '~/selectors/featureFlagController/tokenDetails';
import { selectIsSignedIn } from '~/selectors/identity';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { readWatchlist } from './ledger';
import type { WatchedToken } from './mapWatchlistTokenToTrendingAsset';
import { tokenWatchlistQueryKeys } from './storage';

const NONE: never[] = [];

/** Asset ids of the watchlist, in the user's order. */
export function useWatchedAssetIds({ waitsForSignIn = false } = {}) {
  const isOn = useSelector(selectTokenWatchlistEnabled);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isEnabled = isOn && mayAsk;
  const isSignedIn = useSelector(selectIsSignedIn);
  const query = useQuery({
    queryKey: tokenWatchlistQueryKeys.blob,
    queryFn: readWatchlist,
    enabled: isEnabled && (isSignedIn || !waitsForSignIn),
    staleTime: MINUTE,
    retry: 1,
    networkMode: 'always',
  });
  return { ...query, isEnabled, assetIds: query.data?.assets };
}

/**
 * The watchlist's tokens with their prices, in the user's order. When suggestions are given, those are returned
 * instead. An id that the token service does not know has no row, but stays in the list.
 */
export function useTokenWatchlistQuery(
  suggestions: { suggestedTokens: readonly string[]; suggestedIncludeSpaceX: boolean } | undefined = undefined,
  /** Signing in derives a key, which a busy screen leaves to others. */
  options: { waitsForSignIn?: boolean } = {},
) {
  const list = useWatchedAssetIds(options);
  const isOffline = useSelector(selectIsOffline);
  const currency = useSelector(selectCurrentCurrency);
  const assetIds = suggestions?.suggestedTokens ?? list.assetIds ?? NONE;
  const usableIds = assetIds.filter((assetId) => isCaipAssetType(assetId));

  const tokens = useQuery({
    queryKey: suggestions
      ? tokenWatchlistQueryKeys.suggested(suggestions.suggestedIncludeSpaceX)
      : [...tokenWatchlistQueryKeys.hydrated, usableIds.map((assetId) => assetId.toLowerCase()).sort()],
    // When a token is added or removed, the records of the others come from the cache.
    queryFn: async ({ client }) => {
      const records = await Promise.all(
        usableIds.map((assetId) => client.fetchQuery(describeTokenAssetQuery(assetId))),
      );
      return records.filter((token) => token !== null);
    },
    placeholderData: suggestions ? undefined : keepPreviousData,
    enabled: list.isEnabled && usableIds.length > 0,
    staleTime: 10 * MINUTE,
    retry: 1,
    networkMode: 'always',
  });
  const prices = useQuery({
    ...apiClient.prices.getV3SpotPricesQueryOptions(
      usableIds,
      { currency },
      { enabled: list.isEnabled && usableIds.length > 0 && !isOffline, retry: 1, refetchInterval: MINUTE },
    ),
    // Keep the old prices while loading only if the currency is the same: otherwise yen would be shown as dollars.
    placeholderData: (before, query) => (hasCurrency(query?.queryKey, currency) ? before : undefined),
  });

  const data = useMemo(() => {
    const byId = new Map(tokens.data?.map((token) => [token.assetId.toLowerCase(), token]));
    const figures = new Map(
      Object.entries(prices.data ?? {}).map(([assetId, price]) => [assetId.toLowerCase(), price]),
    );
    return assetIds.flatMap((assetId): WatchedToken[] => {
      const token = byId.get(assetId.toLowerCase());
      if (!token) return [];
      const { symbol, name = symbol, decimals, rwaData, securityData } = token;
      const marketData = toMarketData(figures.get(assetId.toLowerCase()));
      return [{ assetId, symbol, name, decimals, marketData, rwaData, securityData: securityData ?? undefined }];
    });
  }, [assetIds, tokens.data, prices.data]);

  const isListKnown = suggestions !== undefined || list.assetIds !== undefined;
  return {
    data,
    assetIds,
    /** While false, an empty list only means that it has not been read. */
    isListKnown,
    isEnabled: list.isEnabled,
    isLoading: list.isEnabled && (isListKnown ? usableIds.length > 0 && tokens.isPending : list.isLoading),
    isError: (!isListKnown && list.isError) || (tokens.isError && !tokens.data),
    refetch: () => Promise.allSettled([list.refetch(), tokens.refetch(), prices.refetch()]),
  };
}

function toMarketData(price: MarketData | null | undefined): WatchedToken['marketData'] {
  if (!price) return undefined;
  return {
    price: price.price,
    marketCap: price.marketCap,
    totalVolume: price.totalVolume,
    pricePercentChange24h: price.pricePercentChange1d,
  };
}

const hasCurrency = (queryKey: readonly unknown[] | undefined, currency: string) =>
  JSON.stringify(queryKey ?? null).includes(`"currency":${JSON.stringify(currency)}`);
