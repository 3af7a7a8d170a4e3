import { type PerpsMarketTypeFilter, type PerpsSortDirection, sortMarkets } from '@nembra/perps-controller';
import { useMemo, useState } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import type { MarketListParams } from '../frame/usePerpsNavigation';
import { usePerpsMarkets } from '../hooks/usePerpsMarkets';
import { filterAndSortMarkets, filterMarketsByCategory, getCategoryLabel, getPresentCategories } from './marketRules';
import { usePerpsSearch } from './useMarketList';
import { useWatchlistSymbols } from './useWatchlist';

/** The listed markets after filters, search and sorting. */
export function useMarketListState(params: MarketListParams) {
  const { markets: marketData, isLoading } = usePerpsMarkets();
  const watchlist = useWatchlistSymbols();
  const [filterKey, setFilterKey] = useState<PerpsMarketTypeFilter>(params.defaultMarketTypeFilter ?? 'all');
  const [isWatchlistOnly, setWatchlistOnly] = useState(params.showWatchlistOnly ?? false);
  const [order, setOrder] = useState(() => {
    const stored = EngineHolder.context.PerpsController.getMarketFilterPreferences();
    return {
      optionId: params.defaultSortOptionId ?? stored.optionId,
      direction: params.defaultSortDirection ?? stored.direction,
    };
  });

  const markets = useMemo(() => filterAndSortMarkets({ marketData, showZeroVolume: false }), [marketData]);
  const categories = useMemo(() => {
    const present = getPresentCategories(markets);
    const hasNew = filterMarketsByCategory(markets, 'new').length > 0;
    return hasNew ? [...present, { id: 'new' as const, label: getCategoryLabel('new') }] : present;
  }, [markets]);
  const ordered = useMemo(
    () => sortMarkets({ markets, sortBy: order.optionId, direction: order.direction }),
    [markets, order],
  );
  const filtered = useMemo(() => {
    const ofKind = filterMarketsByCategory(ordered, filterKey);
    return isWatchlistOnly ? ofKind.filter(({ symbol }) => watchlist.includes(symbol)) : ofKind;
  }, [ordered, filterKey, isWatchlistOnly, watchlist]);
  const { searchQuery, setSearchQuery, filteredMarkets, clearSearch } = usePerpsSearch({
    markets: filtered,
    initialSearch: params.initialSearch,
  });

  return {
    isLoading,
    markets,
    displayed: filteredMarkets,
    categories,
    filterKey,
    setFilterKey,
    isWatchlistOnly,
    setWatchlistOnly,
    searchQuery,
    setSearchQuery,
    order,
    changeOrder(optionId: string, direction: PerpsSortDirection) {
      setOrder({ optionId, direction });
      EngineHolder.context.PerpsController.saveMarketFilterPreferences(optionId, direction);
    },
    showAll() {
      clearSearch();
      setFilterKey('all');
      setWatchlistOnly(false);
    },
  };
}
