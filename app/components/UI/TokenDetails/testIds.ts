/**
 * Gives components and tests one source for the IDs by which elements are found. An ID that ends
 * in a hyphen is a beginning to be completed: the share card adds a stat's key to `SHARE_STAT`,
 * which gives "token-overview-share-stat-price". Some complete IDs are also the beginning of
 * others, as `PRICE` is of `PRICE_CHANGE`, so lookups should match the whole ID.
 */
export const TokenOverviewSelectorsIDs = {
  CONTAINER: 'token-overview',
  PRICE: 'token-overview-price',
  PRICE_CHANGE: 'token-overview-price-change',
  CHART: 'token-overview-chart',
  CHART_CURSOR: 'token-overview-chart-cursor',
  CHART_LOADING: 'token-overview-chart-loading',
  CHART_NO_DATA: 'token-overview-chart-no-data',
  CANDLES: 'token-overview-candles',
  CANDLE_BAR: 'token-overview-candle-bar',
  CHART_MODE: 'token-overview-chart-mode',
  INTERVAL_BUTTON: 'token-overview-interval-',
  INDICATOR_BUTTON: 'token-overview-indicators',
  RANGE_BUTTON: 'token-overview-range-',
  BALANCE: 'token-overview-balance',
  BALANCE_NOTICE: 'token-overview-balance-notice',
  NETWORK_NOTICE: 'token-overview-network-notice',
  SYMBOL_NOTICE: 'token-overview-symbol-notice',
  MARKET_DETAILS: 'token-overview-market-details',
  TOKEN_DETAILS: 'token-overview-token-details',
  COPY_ADDRESS: 'token-overview-copy-address',
  ACTION_BUTTON: 'token-overview-action-',
  SCAM_WARNING: 'token-overview-scam-warning',
  SHARE_BUTTON: 'token-overview-share',
  SHARE_CARD: 'token-overview-share-card',
  SHARE_STAT: 'token-overview-share-stat-',
} as const;

export const MoreTokenActionsMenuTestIds = {
  VIEW_EXPLORER: 'more-actions-view-explorer',
  REMOVE_TOKEN: 'more-actions-remove-token',
  CONFIRM_REMOVAL: 'more-actions-confirm-removal',
} as const;

/**
 * This value is also the beginning of the three IDs below it, so a partial match would find the
 * icon, the label and the clock as well.
 */
export const MARKETCLOSED_ACTIONBUTTON_TEST_ID = 'market-closed-action-button';
export const MARKETCLOSED_ACTIONBUTTON_ICON_TEST_ID = 'market-closed-action-button-icon';
export const MARKETCLOSED_ACTIONBUTTON_LABEL_TEST_ID = 'market-closed-action-button-label';
export const MARKETCLOSED_ACTIONBUTTON_CLOCKICON_TEST_ID = 'market-closed-action-button-clock-icon';
