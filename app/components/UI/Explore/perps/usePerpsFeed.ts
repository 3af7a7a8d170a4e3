import {
  applyMarketFilters,
  MARKET_SORTING_CONFIG,
  type PerpsMarketData,
  type PerpsMarketTypeFilter,
} from '@nembra/perps-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { filterAndSortMarkets, usePerpsConnectionState, usePerpsMarkets } from '~/components/UI/Perps';
import { type RefreshSignal, useFeedRefresh } from '~/components/UI/Trending';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';
import { readMarketTexts } from '~/util/perps';

/** The market categories of each block. The first one is selected initially. */
export const PERPS_FEED_CATEGORIES = {
  macro: ['stock', 'commodity', 'index'],
  rwa: ['commodity', 'stock', 'forex', 'pre-ipo', 'etf'],
  crypto: ['crypto'],
  all: ['all'],
} as const satisfies Record<string, readonly PerpsMarketTypeFilter[]>;
export type PerpsFeedVariant = keyof typeof PERPS_FEED_CATEGORIES;

/** A market with its formatted volume; the other figures are live. */
export type PerpsFeedItem = { market: PerpsMarketData; volume?: string };

const MOST_TILES = 10;

/** The markets of a block, most traded first. */
export function usePerpsFeed({
  variant,
  refresh,
  withTileExtras = false,
}: {
  variant: PerpsFeedVariant;
  refresh?: RefreshSignal;
  withTileExtras?: boolean;
}) {
  const isOffered = useSelector(selectPerpsEnabledFlag);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled) && isOffered;
  const { markets, isLoading, refresh: refetch } = usePerpsMarkets({ isEnabled: mayAsk });
  const hasFailed = Boolean(usePerpsConnectionState().error);
  useFeedRefresh(refresh, () =>
    refetch().catch((error) => AppLogger.error(error, 'Explore could not read the perps markets anew')),
  );
  const data = useMemo(() => {
    const fitting = applyMarketFilters(filterAndSortMarkets({ marketData: markets, showZeroVolume: false }), {
      categories: PERPS_FEED_CATEGORIES[variant],
      ...(variant === 'crypto' && { limit: MOST_TILES }),
    });
    return fitting.map(
      (market): PerpsFeedItem => ({ market, ...(withTileExtras && { volume: readMarketTexts(market).volume }) }),
    );
  }, [markets, variant, withTileExtras]);
  return {
    data,
    isLoading: mayAsk && isLoading && !hasFailed,
    refetch,
    defaultSortOptionId: MARKET_SORTING_CONFIG.DefaultSortOptionId,
  };
}
