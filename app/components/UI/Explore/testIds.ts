export const TrendingViewSelectorsIDs = {
  EXPLORE_NOW_SCROLL_VIEW: 'explore-now-scroll-view',
  EXPLORE_RWAS_SCROLL_VIEW: 'explore-rwas-scroll-view',
  EXPLORE_CRYPTO_SCROLL_VIEW: 'explore-crypto-scroll-view',
  EXPLORE_MACRO_SCROLL_VIEW: 'explore-macro-scroll-view',
  EXPLORE_DAPPS_SCROLL_VIEW: 'explore-dapps-scroll-view',
  EXPLORE_HEADER_ROOT: 'explore-header-root',
  EXPLORE_SAFE_AREA: 'explore-safe-area',
  EXPLORE_BROWSER_BUTTON: 'explore-browser-button',
  SECTION_HEADER_VIEW_ALL_TOKENS: 'section-header-view-all-tokens',
  SECTION_HEADER_VIEW_ALL_STOCKS: 'section-header-view-all-stocks',
  SECTION_HEADER_VIEW_ALL_SITES: 'section-header-view-all-sites',
  TRENDING_TOKENS_HEADER: 'trending-tokens-header',
  TRENDING_TOKENS_HEADER_SEARCH_TOGGLE: 'trending-tokens-header-search-toggle',
  RWA_TOKENS_HEADER: 'rwa-tokens-header',
  RWA_TOKENS_HEADER_BACK_BUTTON: 'rwa-tokens-header-back-button',
  ALL_NETWORKS_BUTTON: 'all-networks-button',
  CLOSE_BUTTON: 'close-button',
  EXPLORE_VIEW_SEARCH_BUTTON: 'explore-view-search-button',
  EXPLORE_VIEW_SEARCH_INPUT: 'explore-view-search-input',
  EXPLORE_VIEW_SEARCH_TEXT_INPUT: 'explore-view-search-text-input',
  EXPLORE_SEARCH_CANCEL_BUTTON: 'explore-search-cancel-button',
  TRENDING_SEARCH_RESULTS_LIST: 'trending-search-results-list',
} as const;

export const ROBINHOOD_BANNER_TEST_ID = 'robinhood-banner';
export const ROBINHOOD_BANNER_DISMISS_TEST_ID = 'robinhood-banner-dismiss';
/** Opens Explore from the home. */
export const EXPLORE_BUTTON_TEST_ID = 'home-explore-button';
