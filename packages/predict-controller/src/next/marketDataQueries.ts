/**
 * Builds the cache key and stale time for each read of a venue, so that the service and other
 * users of the queries agree on them. Each result also carries a `family`, the part of the key
 * that related queries share.
 */
export const KALSHI_VENUE_ID = 'kalshi';

export const MARKET_DATA_VENUE_STATUS_STALE_TIME = 60_000;
export const MARKET_DATA_FEED_STALE_TIME = 60_000;
export const MARKET_DATA_EVENT_STALE_TIME = 60_000;

export type NextFeedParams = Readonly<Record<string, string | number | boolean>>;

/** The queries for markets of the second venue. The first entry of a key is the action that answers it. */
export const marketDataQueries = {
  getVenueStatus(venue: string) {
    const queryKey = ['PredictMarketDataService:getVenueStatus', venue] as const;
    return { queryKey, family: queryKey, staleTime: MARKET_DATA_VENUE_STATUS_STALE_TIME, scope: 'venue' } as const;
  },
  getFeed(venue: string, feedId: string, params: NextFeedParams = {}) {
    // The family stops before the params, so all variants of one feed have it in common.
    const family = ['PredictMarketDataService:getFeed', venue, feedId] as const;
    const queryKey = [...family, params] as const;
    return { queryKey, family, staleTime: MARKET_DATA_FEED_STALE_TIME, scope: 'venue' } as const;
  },
  getEvent(venue: string, eventId: string) {
    // All events of a venue share this family; the id comes only in the full key.
    const family = ['PredictMarketDataService:getEvent', venue] as const;
    const queryKey = [...family, eventId] as const;
    return { queryKey, family, staleTime: MARKET_DATA_EVENT_STALE_TIME, scope: 'venue' } as const;
  },
};
