import { PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE, type PerpsMarketData } from '@nembra/perps-controller';
import { useEffect, useRef } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { useSettled } from '~/hooks/useSettled';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';

const { SCREEN_TYPE, SOURCE, BUTTON_CLICKED } = PERPS_EVENT_VALUE;
const TYPING_PAUSE_MS = 600;

type Search = {
  searchQuery: string;
  displayed: readonly PerpsMarketData[];
  isWatchlistOnly: boolean;
  filterKey: string;
};

/** Classifies a search for analytics: one market, a filtered list, or browsing. */
export function getSearchMode(query: string, activeChips: readonly string[]): 'discovery' | 'intent' | 'browse' {
  if (activeChips.length > 0) return 'discovery';
  return /^[a-z\d]{1,6}$/.test(query.toLowerCase()) ? 'intent' : 'browse';
}

/** Reports a search and its results once the user pauses typing. */
export function useSearchReports(search: Search) {
  const { track } = usePerpsAnalyticsTracker();
  const latest = useRef(search);
  latest.current = search;
  const reported = useRef<{ lastQuery?: string; startedAt?: number }>({});
  const query = search.searchQuery.trim().toLowerCase();
  const settled = useSettled(query, TYPING_PAUSE_MS);

  if (query && reported.current.startedAt === undefined) reported.current.startedAt = Date.now();
  if (!query) reported.current = {};

  const reportQuery = useRef((text: string) => {
    if (!text || reported.current.lastQuery === text) return;
    reported.current.lastQuery = text;
    const { displayed, isWatchlistOnly, filterKey } = latest.current;
    const chips = [...(isWatchlistOnly ? [BUTTON_CLICKED.WATCHLIST] : []), ...(filterKey === 'all' ? [] : [filterKey])];
    const count = displayed.length;
    track(KestlyticsEvents.PERPS_SEARCH_QUERY, {
      [PERPS_EVENT_PROPERTY.SEARCH_QUERY]: text,
      query_text: text,
      query_length: text.length,
      [PERPS_EVENT_PROPERTY.RESULTS_COUNT]: count,
      [PERPS_EVENT_PROPERTY.RESULT_COUNT]: count,
      has_results: count > 0,
      [PERPS_EVENT_PROPERTY.MODE]: getSearchMode(text, chips),
      active_chips: chips,
      [PERPS_EVENT_PROPERTY.SOURCE]: SOURCE.PERP_MARKET_SEARCH,
    });
    track(KestlyticsEvents.PERPS_SCREEN_VIEWED, {
      [PERPS_EVENT_PROPERTY.SCREEN_TYPE]: count > 0 ? SCREEN_TYPE.SEARCH_RESULTS_SHOWN : SCREEN_TYPE.SEARCH_NO_RESULTS,
      [PERPS_EVENT_PROPERTY.SEARCH_QUERY]: text,
      [PERPS_EVENT_PROPERTY.RESULT_COUNT]: count,
    });
  }).current;

  useEffect(() => {
    // While typing continues, an older text may still arrive here.
    if (settled === latest.current.searchQuery.trim().toLowerCase()) reportQuery(settled);
  }, [settled, reportQuery]);

  /** Also reports the search itself, if the user pressed a result before the typing pause. */
  return function reportResultTapped(market: PerpsMarketData): void {
    reportQuery(query);
    const { displayed } = latest.current;
    const rank = displayed.findIndex(({ symbol }) => symbol === market.symbol) + 1;
    const { startedAt } = reported.current;
    track(KestlyticsEvents.PERPS_SEARCH_RESULT_TAPPED, {
      [PERPS_EVENT_PROPERTY.SEARCH_QUERY]: query,
      [PERPS_EVENT_PROPERTY.RESULTS_COUNT]: displayed.length,
      ...(rank > 0 && { [PERPS_EVENT_PROPERTY.RESULT_RANK]: rank }),
      ...(startedAt !== undefined && { time_to_tap_ms: Date.now() - startedAt }),
      [PERPS_EVENT_PROPERTY.ASSET]: market.symbol,
    });
  };
}
