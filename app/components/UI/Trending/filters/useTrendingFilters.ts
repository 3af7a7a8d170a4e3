import type { CaipChainId } from '@nembra/primitives';
import { useState } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { eventTracker } from '~/util/analytics';
import { NetworkOption } from '../networks';
import { PriceChangeOption, SortDirection, TimeOption } from '../options';

type FilterChange = {
  filter_type: 'sort' | 'network';
  previous_value: string;
  new_value: string;
  time_filter: TimeOption;
  sort_option: PriceChangeOption;
  network_filter: string;
};

export function trackFilterChange(change: FilterChange): void {
  eventTracker.track(KestlyticsEvents.TRENDING_FILTER_CHANGED, change);
}

const nameOf = (chainIds: readonly CaipChainId[] | undefined) => chainIds?.[0] ?? NetworkOption.AllNetworks;

/**
 * Filters and sort order of a list of trending tokens. Changes are reported to analytics, except for a mere reversal of
 * the order.
 */
export function useTrendingFilters(initialNetwork?: readonly CaipChainId[]) {
  const [option, setOption] = useState<PriceChangeOption>();
  const [direction, setDirection] = useState<SortDirection>(SortDirection.Descending);
  const [time, setTime] = useState<TimeOption>(TimeOption.TwentyFourHours);
  const [chainIds, setChainIds] = useState(initialNetwork);
  const current = option ?? PriceChangeOption.PriceChange;

  const changeSort = (next: PriceChangeOption, nextDirection: SortDirection) => {
    setOption(next);
    setDirection(nextDirection);
    if (next === current) return;
    trackFilterChange({
      filter_type: 'sort',
      previous_value: current,
      new_value: next,
      time_filter: time,
      sort_option: next,
      network_filter: nameOf(chainIds),
    });
  };
  const changeNetwork = (next: readonly CaipChainId[] | undefined) => {
    setChainIds(next);
    if (nameOf(next) === nameOf(chainIds)) return;
    trackFilterChange({
      filter_type: 'network',
      previous_value: nameOf(chainIds),
      new_value: nameOf(next),
      time_filter: time,
      sort_option: current,
      network_filter: nameOf(next),
    });
  };
  return { option: current, direction, time, chainIds, changeSort, changeNetwork, changeTime: setTime };
}

export type TrendingFilters = ReturnType<typeof useTrendingFilters>;
