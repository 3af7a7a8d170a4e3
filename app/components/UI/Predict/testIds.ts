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
  READ_ON_BUTTON: 'predict-feed-view-read-on',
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

export const PREDICT_GAME_DETAILS_CONTENT_TEST_IDS = {
  GAME_SCOREBOARD: 'game-scoreboard',
  GAME_CHART: 'game-chart',
  GAME_PICK: 'game-picks',
  SCROLL_VIEW: 'game-details-scroll-view',
  TAB_CONTENT: 'game-details-tab-content',
  OUTCOMES_CONTENT: 'game-details-outcomes-content',
  RESULTS_DROPDOWN: 'game-details-results-dropdown',
  RESULTS_DROPDOWN_CONTENT: 'game-details-results-dropdown-content',
  RESULTS_DROPDOWN_COUNT: 'game-details-results-dropdown-count',
} as const;

/** The test ids below are appended to this one. */
export const PREDICT_GAME_DETAILS_FOOTER = 'predict-game-details-footer';
export const PREDICT_GAME_DETAILS_FOOTER_TEST_IDS = {
  LABEL: '-label',
  INFO_BUTTON: '-info-button',
  VOLUME: '-volume',
  ACTION_BUTTONS: '-action-buttons',
} as const;

export const BASE_PREDICT_ACTION_BUTTONS_TEST_IDS = { PREDICT_ACTION_BUTTON: 'predict-action-buttons' } as const;
export const PREDICT_ACTION_BUTTONS_TEST_IDS = {
  PREDICT_SKELETON: '-skeleton',
  PREDICT_CLAIM_BUTTON: '-claim',
  PREDICT_BET_BUTTON: '-bet',
} as const;

export const BASE_PREDICT_BET_BUTTONS_TEST_IDS = { PREDICT_BET_BUTTON: 'predict-bet-buttons' } as const;
export const PREDICT_BET_BUTTONS_TEST_IDS = {
  PREDICT_BET_BUTTON_YES: '-yes',
  PREDICT_BET_BUTTON_DRAW: '-draw',
  PREDICT_BET_BUTTON_NO: '-no',
} as const;

export const PREDICT_CLAIM_BUTTON_TEST_IDS = { PREDICT_CLAIM_BUTTON: 'predict-claim-button' } as const;

export const PREDICT_DETAILS_BUTTONS_SKELETON = 'predict-details-buttons-skeleton';
export const PREDICT_DETAILS_BUTTONS_SKELETON_TEST_IDS = { BUTTON_1: '-button-1', BUTTON_2: '-button-2' } as const;

export const PREDICT_ON_ITS_WAY_TEST_ID = 'predict-on-its-way';
export const PREDICT_PICKS_TEST_ID = 'predict-picks';
export const PREDICT_PICKS_TEST_IDS = { ITEM: '-item-' } as const;
export const PREDICT_PICK_ITEM_TEST_IDS = {
  PREDICT_PICKS_PNL: 'predict-picks-pnl',
  PREDICT_PICKS_CASH_OUT_BUTTON: 'predict-picks-cash-out-button',
} as const;
