export const SwapDiscoveryFeedTestIds = {
  ROOT: 'swap-discovery-feed',
  HOT_TOKENS_VIEW_ALL: 'swap-discovery-hot-tokens-view-all',
  HOT_TOKENS_LIST: 'swap-hot-tokens-pills-list',
  TRENDING_LIST: 'swap-tokens-list',
  STOCKS_LIST: 'swap-stocks-list',
} as const;

export const BridgeTrendingTokensSectionTestIds = {
  SECTION: 'bridge-trending-tokens-section',
  PRICE_FILTER: 'bridge-trending-price-filter',
  NETWORK_FILTER: 'bridge-trending-network-filter',
  TIME_FILTER: 'bridge-trending-time-filter',
  SHOW_MORE: 'bridge-trending-show-more',
} as const;
