import type { TextKey } from '~/locales/i18n';

/** The feeds that Explore searches, in the order of the results. */
export const SEARCH_FEEDS = ['tokens', 'stocks', 'perps', 'predictions', 'sites'] as const;
export type SearchFeedId = (typeof SEARCH_FEEDS)[number];

export const MAX_ITEMS_PER_SECTION = 3;
/** Longer than any name or address. The text is sent with each request. */
export const MAX_QUERY_LENGTH = 120;

/** Feeds searched in data that is already on the phone, so their results are complete. */
export const LOCAL_SEARCH_FEEDS: ReadonlySet<string> = new Set<SearchFeedId>(['perps', 'sites']);

export const FEED_TITLES = {
  tokens: 'trending.tokens_title',
  stocks: 'trending.stocks',
  perps: 'trending.perps',
  predictions: 'trending.predictions',
  sites: 'trending.sites',
} as const satisfies Record<SearchFeedId, TextKey>;
