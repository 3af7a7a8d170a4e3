import { useEffect, useRef } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { type AnalyticsEventBuilder, type AnalyticsTrackingEvent, useAnalytics } from '~/util/analytics';
import { TokenDetailsSource } from '~/util/assets';

export const WatchlistAnalytics = {
  ACTIVE_TAB: { TOKENS: 'tokens' },
  ADD_SOURCE: { PRICE_ALERT_CREATION: 'price_alert_creation' },
  PAGE_VIEW_SOURCE: { HOMEPAGE: 'watchlist_homepage' },
  REMOVE_SOURCE: { FULLSCREEN_EDIT: 'watchlist_fullscreen_edit' },
} as const;

export const WATCHLIST_TOKEN_LIST_ITEM_SOURCES: ReadonlySet<string> = new Set([
  TokenDetailsSource.WatchlistHomepage,
  TokenDetailsSource.WatchlistFullscreen,
  TokenDetailsSource.WatchlistFullscreenSearch,
  TokenDetailsSource.SwapWatchlistFilter,
  TokenDetailsSource.ExploreWatchlistFilter,
]);

export const isWatchlistTokenListItemSource = (source: string): boolean =>
  WATCHLIST_TOKEN_LIST_ITEM_SOURCES.has(source);

export const getWatchlistAssetType = (assetId: string): 'erc20' | 'native' =>
  assetId.includes('/erc20:') ? 'erc20' : 'native';

export function trackTokenListItemClicked(
  trackEvent: (event: AnalyticsTrackingEvent) => void,
  createEventBuilder: typeof AnalyticsEventBuilder.createEventBuilder,
  { asset, source, position }: { asset: string; source: string; position: number },
): void {
  const event = createEventBuilder(KestlyticsEvents.TOKEN_LIST_ITEM_CLICKED);
  trackEvent(event.addProperties({ asset, source, position }).build());
}

/** Reports the page once, with its content after loading. */
export function useTrackWatchlistPageViewed({
  tokenCount,
  isEmpty,
  isLoading,
  source = WatchlistAnalytics.PAGE_VIEW_SOURCE.HOMEPAGE,
  activeTab = WatchlistAnalytics.ACTIVE_TAB.TOKENS,
}: {
  tokenCount: number;
  isEmpty: boolean;
  isLoading: boolean;
  source?: string;
  activeTab?: string;
}): void {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const wasSent = useRef(false);
  useEffect(() => {
    if (isLoading || wasSent.current) return;
    wasSent.current = true;
    const facts = { token_count: tokenCount, is_empty: isEmpty, active_tab: activeTab, source };
    trackEvent(createEventBuilder(KestlyticsEvents.WATCHLIST_PAGE_VIEWED).addProperties(facts).build());
  }, [tokenCount, isEmpty, isLoading, source, activeTab, trackEvent, createEventBuilder]);
}
