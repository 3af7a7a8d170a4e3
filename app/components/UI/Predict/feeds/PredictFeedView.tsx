/*
 * Connects a tab's filters with the market list they select. The active filter is turned into
 * query parameters, and the markets that come back are arranged before MarketCards shows them. The
 * rest of the query's result, such as its loading and paging state, passes through untouched. Only
 * the id of the chosen filter is kept as state, so the filter itself is looked up again whenever
 * the tab's filters change.
 */
import { useTailwind } from '@nembra/design-system';
import type { ListMarketsParams, PredictMarketRecord } from '@nembra/predict-controller';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { EngineHolder } from '~/core/Engine/holder';
import type { PredictEntryPoint } from '../entry/entryPoint';
import { isGameLive } from '../parts/GameStatus';
import { usePredictMarketList } from '../queries/useMarketLists';
import { describeEmptyCategory, MarketCards } from './MarketCards';
import {
  deduplicateSeriesMarkets,
  filterStandaloneMarkets,
  resolvePredictFilterLabel,
  translateIfPresent,
} from './marketFilters';
import { PredictChipRow } from './PredictChipRow';
import type { PredictFeedFilter, PredictFeedTab } from './types';
import { useFeedFilters } from './useFeedFilters';

/** In dollars. Markets with less volume are little known. */
const LEAST_VOLUME = 10_000;

type Props = {
  feedId?: string;
  tab: PredictFeedTab;
  initialFilterId?: string;
  entryPoint?: PredictEntryPoint;
  titleKey?: string;
};

/** The markets of a feed's tab, with the filters above them. */
export function PredictFeedView({ feedId, tab, initialFilterId, entryPoint, titleKey }: Props) {
  const tw = useTailwind();
  const filters = useFeedFilters(tab);
  const [activeFilterId, setActiveFilterId] = useState(initialFilterId ?? tab.defaultFilterId);
  // Dynamic filters arrive later than the tab's own. If the wanted id is one of them, the first
  // filter stands in until it is found. An id that never matches leaves the first one selected.
  const filter = filters.find(({ id }) => id === activeFilterId) ?? filters[0];
  // The memo keeps the same parameter object for as long as the filter stays the same.
  const { markets, ...list } = usePredictMarketList(useMemo(() => toListParams(filter), [filter]));
  const shown = useMemo(() => arrangeMarkets(markets, filter), [markets, filter]);
  const showFilterBar = filters.length > 1;

  const choose = (filterId: string) => {
    // Compares with the filter in effect, not with the stored id, which may match none. Pressing
    // the selected chip therefore reports nothing.
    if (filterId === filter?.id) return;
    setActiveFilterId(filterId);
    if (!feedId) return;
    EngineHolder.context.PredictController.trackFeedFilterChanged({
      feedId,
      tabId: tab.id,
      filterId,
      isDynamicFilter: filters.find(({ id }) => id === filterId)?.isDynamic ?? false,
      entryPoint,
    });
  };

  return (
    <View style={tw('flex-1')}>
      {showFilterBar ? (
        <PredictChipRow
          chips={filters.map((one) => ({ key: one.id, label: resolvePredictFilterLabel(one) }))}
          selectedKey={filter?.id}
          onSelect={choose}
        />
      ) : null}
      <MarketCards
        // Scrolls to the top when the filter changes.
        key={filter?.id}
        {...list}
        markets={shown}
        emptyText={describeEmptyCategory((titleKey && translateIfPresent(titleKey)) ?? '')}
        entryPoint={entryPoint}
        predictFeedTab={tab.id}
        hasRoomAbove={showFilterBar}
      />
    </View>
  );
}

function toListParams(filter: PredictFeedFilter | undefined): ListMarketsParams {
  const { params = {}, filterByVolume } = filter ?? {};
  // The filter's own query parameters are spread last, so a volume_min among them replaces the
  // default of 10,000.
  return filterByVolume ? { ...params, queryParams: { volume_min: LEAST_VOLUME, ...params.queryParams } } : params;
}

function arrangeMarkets(markets: readonly PredictMarketRecord[], filter: PredictFeedFilter | undefined) {
  // Markets with a parent must go first. Otherwise one of them could claim its series as the first
  // market seen and push out a standalone one, only to be removed itself.
  const shown = deduplicateSeriesMarkets(filterStandaloneMarkets(markets));
  if (!filter?.showLiveFirst) return shown;
  const isLive = ({ game }: PredictMarketRecord) => game !== undefined && isGameLive(game);
  // Two passes keep the order within each group: with B and D live, A, B, C, D becomes B, D, A, C.
  return [...shown.filter(isLive), ...shown.filter((market) => !isLive(market))];
}
