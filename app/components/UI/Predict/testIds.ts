export const PredictHomeSelectorsIDs = {
  CONTAINER: 'predict-home',
  SCROLL: 'predict-home-scroll',
  BACK_BUTTON: 'predict-home-back-button',
  SEARCH_BUTTON: 'predict-home-search-button',
  LIVE_NOW_SECTION: 'predict-home-live-now-section',
  CATEGORIES_SECTION: 'predict-home-categories-section',
  POPULAR_TODAY_SECTION: 'predict-home-popular-today-section',
  TRENDING_SECTION: 'predict-home-trending-section',
} as const;

export const PredictFeedSelectorsIDs = {
  CONTAINER: 'predict-feed',
  TABS: 'predict-feed-tabs',
  BACK_BUTTON: 'predict-feed-back-button',
  SEARCH_BUTTON: 'predict-feed-search-button',
} as const;

export const PredictFeedViewSelectorsIDs = {
  LOADING_STATE: 'predict-feed-view-loading-state',
  ERROR_STATE: 'predict-feed-view-error-state',
  EMPTY_STATE: 'predict-feed-view-empty-state',
  MARKET_LIST: 'predict-feed-view-market-list',
} as const;

export const PredictSearchSelectorsIDs = {
  OVERLAY: 'predict-search-overlay',
  FIELD: 'predict-search-field',
  CANCEL_BUTTON: 'predict-search-cancel-button',
} as const;

export const PredictMarketDetailsSelectorsIDs = {
  SCREEN: 'predict-market-details',
  BACK_BUTTON: 'predict-market-details-back-button',
  SHARE_BUTTON: 'predict-market-details-share-button',
  TABS: 'predict-market-details-tabs',
  ABOUT: 'predict-market-details-about',
} as const;
