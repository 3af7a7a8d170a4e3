import { GC_TIMES, type MarketLimits, type TrendingToken } from '@nembra/api-platform-client';
import type { CaipChainId } from '@nembra/primitives';
import { useIsFocused } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { isUnsafeResultType } from '~/components/UI/TokenSecurity';
import { useRWAToken } from '~/components/UI/Tokens';
import type { TrendingRowAsset } from '~/components/UI/Watchlist';
import { MINUTE } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { selectConversionRateBySymbol, selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { useTrendingChainIds } from '../networks';
import { mapTimeOptionToSortBy, type PriceChangeOption, type SortDirection, TimeOption } from '../options';
import { filterLowQualityTokens, sortTrendingTokens } from '../sortTrendingTokens';
import { type RefreshSignal, useFeedRefresh } from '../useFeedRefresh';

/** With less liquidity or volume, a single buyer can set a token's price. */
const FLOORS: MarketLimits = { minLiquidity: 200_000, minVolume24hUsd: 1_000_000 };
const MOST_TOKENS = 50;

export type TrendingRequest = {
  kind?: 'tokens' | 'stocks';
  chainIds?: readonly CaipChainId[];
  option?: PriceChangeOption;
  direction?: SortDirection;
  time?: TimeOption;
  /** Maximum number of tokens. */
  limit?: number;
  refresh?: RefreshSignal;
  isEnabled?: boolean;
};

/** Trending tokens or stocks, with the same prices as on their own pages. */
export function useTrendingTokens({
  kind = 'tokens',
  chainIds: chosen,
  option,
  direction,
  time = TimeOption.TwentyFourHours,
  limit = MOST_TOKENS,
  refresh,
  isEnabled = true,
}: TrendingRequest = {}) {
  const mayAsk = useSelector(selectBasicFunctionalityEnabled) && isEnabled;
  const { isStockToken } = useRWAToken();
  const chainIds = useTrendingChainIds(chosen);
  const { data, isPending, isError, isFetching, refetch } = useQuery(
    apiClient.token.getV3TrendingTokensQueryOptions(
      chainIds,
      { sortBy: mapTimeOptionToSortBy(time), ...FLOORS, includeTokenSecurityData: true },
      // Keep the list cached, so that it is unchanged when the user returns from a token's page.
      { enabled: mayAsk, retry: 1, gcTime: GC_TIMES.EXTENDED },
    ),
  );
  const ranked = useMemo(() => {
    const tokens = filterLowQualityTokens(data ?? []).filter(
      (token) => isStockToken(token) === (kind === 'stocks') && !isUnsafeResultType(token.securityData?.resultType),
    );
    return sortTrendingTokens(tokens, option, direction, time).slice(0, limit);
  }, [data, kind, isStockToken, option, direction, time, limit]);
  const { tokens, refetchPrices } = usePricedTokens(ranked, mayAsk);
  // Sections that show the same list share one request.
  const readAnew = () => Promise.all([refetch({ cancelRefetch: false }), refetchPrices()]);
  useFeedRefresh(refresh, readAnew);
  return {
    data: mayAsk ? tokens : NO_TOKENS,
    isLoading: mayAsk && isPending && isFetching,
    isError: mayAsk && isError && !data,
    refetch: readAnew,
  };
}

const NO_TOKENS: TrendingRowAsset[] = [];

/** Replaces the ranking's prices, which are in dollars and may be minutes old. */
function usePricedTokens(ranked: readonly TrendingToken[], mayAsk: boolean) {
  const currency = useSelector(selectCurrentCurrency);
  const isFocused = useIsFocused();
  const dollarRate = useSelector((state: RootState) => selectConversionRateBySymbol(state, 'usd'));
  const { data: prices, refetch } = useQuery(
    apiClient.prices.getV3SpotPricesQueryOptions(
      ranked.map(({ assetId }) => assetId),
      { currency },
      {
        enabled: mayAsk && ranked.length > 0,
        retry: false,
        refetchInterval: isFocused && MINUTE,
        gcTime: GC_TIMES.EXTENDED,
      },
    ),
  );
  const tokens = useMemo(
    () =>
      ranked.map((token): TrendingRowAsset => {
        const { assetId, symbol, name = symbol, decimals, rwaData, securityData, priceChangePct } = token;
        const now = prices?.[assetId];
        const change = now?.pricePercentChange1d;
        return {
          assetId,
          symbol,
          name,
          decimals,
          rwaData,
          securityData: securityData ?? undefined,
          price: String(now?.price ?? Number(token.price ?? 0) * dollarRate),
          marketCap: now?.marketCap ?? (token.marketCap ?? 0) * dollarRate,
          aggregatedUsdVolume: token.aggregatedUsdVolume ?? 0,
          priceChangePct: { ...priceChangePct, ...(change !== undefined && { h24: String(change) }) },
        };
      }),
    [ranked, prices, dollarRate],
  );
  return { tokens, refetchPrices: () => (ranked.length > 0 ? refetch({ cancelRefetch: false }) : undefined) };
}
