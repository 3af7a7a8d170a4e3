export const PerpsHomeViewSelectorsIDs = {
  CONTAINER: 'perps-home',
  BACK_BUTTON: 'perps-home-back-button',
  HOME_HEADING: 'perps-home-heading',
  SEARCH_BUTTON: 'perps-home-search-button',
  SCROLL_CONTENT: 'perps-home-scroll-content',
  BALANCE: 'perps-home-balance',
  ADD_FUNDS_BUTTON: 'perps-home-add-funds',
  WITHDRAW_BUTTON: 'perps-home-withdraw',
  WITHDRAW_AS_BUTTON: 'perps-withdraw-as',
  WITHDRAW_SHEET: 'perps-withdraw-sheet',
  UNREALIZED_PNL: 'perps-home-unrealized-pnl',
  OLD_FIGURES: 'perps-home-old-figures',
  PROGRESS: 'perps-home-progress',
} as const;

export const PerpsQuoteExpiredSelectorsIDs = {
  CONTAINER: 'perps-quote-expired',
  KEEP_BUTTON: 'perps-quote-expired-keep',
  BACK_BUTTON: 'perps-quote-expired-back',
} as const;

export const PerpsHomeSectionTestIds = { ACTION_BUTTON: 'section-header-action-button' } as const;

export const PerpsMarketListViewSelectorsIDs = {
  CONTAINER: 'perps-market-list',
  BACK_BUTTON: 'perps-market-list-back-button',
  SEARCH_FIELD: 'perps-market-list-search-field',
  WATCHLIST_CHIP: 'perps-market-list-watchlist-chip',
  CATEGORY_CHIP: 'perps-market-list-category-',
  SORT_BUTTON: 'perps-market-list-sort-button',
  DIRECTION_BUTTON: 'perps-market-list-direction-button',
  SORT_OPTION: 'perps-market-list-sort-',
  RECENT_TILE: 'perps-recently-viewed-',
  LIST: 'perps-market-list-rows',
  EMPTY: 'perps-market-list-empty',
  EMPTY_BUTTON: 'perps-market-list-empty-button',
  PLACEHOLDER: 'perps-market-list-placeholder',
} as const;

/** The test id of a market's row in any list. */
export const getPerpsMarketRowTestId = (symbol: string): string => `perps-market-row-${symbol}`;
export const PerpsMarketRowSelectorsIDs = {
  PRICE: 'perps-market-row-price',
  CHANGE: 'perps-market-row-change',
} as const;

export const PerpsMarketDetailsViewSelectorsIDs = {
  CONTAINER: 'perps-market-details',
  HEADER: 'perps-market-details-header',
  SCROLL_VIEW: 'perps-market-details-scroll-view',
  PRICE: 'perps-market-details-price',
  CHANGE: 'perps-market-details-change',
  OLD_PRICE: 'perps-market-details-old-price',
  CHART: 'perps-market-details-chart',
  CHART_EMPTY: 'perps-market-details-chart-empty',
  FULLSCREEN_BUTTON: 'perps-market-details-fullscreen-button',
  STATISTICS: 'perps-market-details-statistics',
  UNKNOWN: 'perps-market-details-unknown',
  FUNDING_COUNTDOWN: 'perps-market-details-funding-countdown',
  ABOUT: 'perps-market-details-about',
  POSITION: 'perps-market-details-position',
  ORDERS: 'perps-market-details-orders',
  RELATED: 'perps-market-details-related',
} as const;

export const PerpsMarketHeaderSelectorsIDs = {
  BACK_BUTTON: 'perps-market-header-back-button',
  ASSET_ICON: 'perps-market-header-asset-icon',
  ASSET_NAME: 'perps-market-header-asset-name',
  SUBTITLE: 'perps-market-header-subtitle',
  MARKET_LIST_BUTTON: 'perps-market-header-market-list-button',
  COMPACT_PRICE: 'perps-market-header-price',
  COMPACT_PRICE_CHANGE: 'perps-market-header-price-change',
  FAVORITE_BUTTON: 'perps-market-header-favorite-button',
} as const;

export const PerpsProMarketViewSelectorsIDs = {
  HEADER: 'perps-pro-market-header',
  HEADER_BACK_BUTTON: 'perps-pro-market-header-back-button',
  HEADER_ASSET_ICON: 'perps-pro-market-header-asset-icon',
  HEADER_SYMBOL: 'perps-pro-market-header-symbol',
  HEADER_SUBTITLE: 'perps-pro-market-header-subtitle',
  HEADER_MARKET_LIST_BUTTON: 'perps-pro-market-header-market-list-button',
  HEADER_PRICE: 'perps-pro-market-header-price',
  HEADER_PRICE_CHANGE: 'perps-pro-market-header-price-change',
  HEADER_WALLET_BUTTON: 'perps-pro-market-header-wallet-button',
  HEADER_FAVORITE_BUTTON: 'perps-pro-market-header-favorite-button',
  CONTAINER: 'perps-pro-market-view',
  PRICE: 'perps-pro-market-price',
  MODE: 'perps-mode-',
  CHART_BUTTON: 'perps-pro-chart-button',
  STATS: 'perps-pro-stats',
  ORDER_BOOK: 'perps-pro-order-book',
  ORDER_BOOK_STEP: 'perps-pro-order-book-step',
  ORDER_BOOK_HIDE: 'perps-pro-order-book-hide',
  ORDER_BOOK_SHOW: 'perps-pro-order-book-show',
  ORDER_BOOK_ROW: 'perps-pro-order-book-row-',
  PANEL_TAB: 'perps-pro-panel-tab-',
  SIDE_FILTER: 'perps-pro-side-filter',
  SORT: 'perps-pro-sort',
  CLOSE_ALL: 'perps-pro-close-all',
  POSITIONS_LIST: 'perps-pro-positions-list',
  ORDERS_LIST: 'perps-pro-orders-list',
} as const;

export const getPerpsProPositionRowSelector = (symbol: string) => `perps-pro-position-${symbol}`;
export const getPerpsProOrderRowSelector = (symbol: string, index: number) => `perps-pro-order-${symbol}-${index}`;

export const PerpsProOrderFormSelectorsIDs = {
  CONTAINER: 'perps-pro-order-form',
  DIRECTION: 'perps-pro-order-direction-',
  MARGIN_MODE: 'perps-pro-order-margin-mode',
  LEVERAGE: 'perps-pro-order-leverage',
  TYPE: 'perps-pro-order-type',
  LIMIT_PRICE: 'perps-pro-order-limit-price',
  TRIGGER_PRICE: 'perps-pro-order-trigger-price',
  SIZE: 'perps-pro-order-size',
  SIZE_UNIT: 'perps-pro-order-size-unit',
  SHARE: 'perps-pro-order-share',
  REDUCE_ONLY: 'perps-pro-order-reduce-only',
  EXITS: 'perps-pro-order-exits',
  NOTICE: 'perps-pro-order-notice',
  OUTCOME: 'perps-pro-order-outcome',
  SUMMARY_SLIPPAGE_BUTTON: 'perps-pro-order-slippage',
  MARGIN: 'perps-pro-order-margin',
  LIQUIDATION_PRICE: 'perps-pro-order-liquidation-price',
  FEE: 'perps-pro-order-fee',
  PLACE_BUTTON: 'perps-pro-order-place',
} as const;

export const PerpsPositionCardSelectorsIDs = {
  CARD: 'perps-position-card',
  SIZE: 'perps-position-card-size',
  SIZE_VALUE: 'perps-position-card-size-value',
  PNL: 'perps-position-card-pnl',
  DETAILS_BUTTON: 'perps-position-card-details-button',
} as const;

export const PerpsChartSelectorsIDs = {
  PERIOD: 'perps-candle-period-',
  MORE_PERIODS: 'perps-candle-period-more',
  PERIOD_SHEET: 'perps-candle-period-sheet',
  PERIOD_SHEET_OPTION: 'perps-candle-period-option-',
  OHLCV_BAR: 'perps-ohlcv-bar',
  FULLSCREEN: 'perps-chart-fullscreen',
  FULLSCREEN_CLOSE: 'perps-chart-fullscreen-close',
  LEGEND: 'perps-chart-legend',
  LOADING: 'perps-chart-loading',
  ERROR: 'perps-chart-error',
} as const;

export const PerpsTutorialSelectorsIDs = {
  CONTAINER: 'perps-tutorial',
  CAROUSEL: 'perps-tutorial-carousel',
  CHARACTER_IMAGE: 'perps-tutorial-character-image',
  CONTINUE_BUTTON: 'perps-tutorial-continue-button',
  SKIP_BUTTON: 'perps-tutorial-skip-button',
} as const;

export const PerpsProviderSelectorsIDs = {
  BADGE: 'perps-home-heading-provider-badge',
  TESTNET_BADGE: 'perps-home-heading-testnet-badge',
  SHEET: 'perps-provider-sheet',
  OPTION: 'perps-provider-option-',
} as const;

export const PerpsModeSelectionSelectorsIDs = { SHEET: 'perps-mode-sheet', OPTION: 'perps-mode-option-' } as const;

export const PerpsTooltipSelectorsIDs = { SHEET: 'perps-tooltip', CONTENT: 'perps-tooltip-content' } as const;

export const PerpsOrderSelectorsIDs = {
  CONTAINER: 'perps-order',
  AMOUNT: 'perps-order-amount',
  SIZE: 'perps-order-size',
  MAX: 'perps-order-max',
  TYPE_BUTTON: 'perps-order-type-button',
  TYPE_SHEET: 'perps-order-type-sheet',
  TYPE_OPTION: 'perps-order-type-',
  LEVERAGE_SLIDER: 'perps-order-leverage-slider',
  LEVERAGE_BUTTON: 'perps-order-leverage-button',
  LEVERAGE_SHEET: 'perps-leverage-sheet',
  LEVERAGE_SHEET_SLIDER: 'perps-leverage-slider',
  LEVERAGE_VALUE: 'perps-leverage-value',
  LEVERAGE_CONFIRM: 'perps-leverage-confirm',
  LIMIT_PRICE: 'perps-order-limit-price',
  LIMIT_PRICE_SHEET: 'perps-limit-price-sheet',
  EXITS: 'perps-order-exits',
  PAY_WITH: 'perps-order-pay-with',
  PAY_WITH_SHEET: 'perps-pay-with-sheet',
  PAY_WITH_BALANCE: 'perps-pay-with-balance',
  SLIPPAGE_BUTTON: 'perps-order-slippage-button',
  SLIPPAGE_SHEET: 'perps-slippage-sheet',
  SLIPPAGE_SAVE: 'perps-slippage-save',
  MARGIN: 'perps-order-margin',
  LIQUIDATION_PRICE: 'perps-order-liquidation-price',
  FEE: 'perps-order-fee',
  OBSTACLE: 'perps-order-obstacle',
  OUTCOME: 'perps-order-outcome',
  FILLED_AT_ONCE: 'perps-order-filled-at-once',
  ON_ITS_WAY: 'perps-order-on-its-way',
  PLACE_BUTTON: 'perps-order-place-button',
} as const;

export const PerpsTPSLViewSelectorsIDs = {
  CONTAINER: 'perps-tpsl',
  FIELD: 'perps-tpsl-',
  PRESET: 'perps-tpsl-preset-',
  HELP: 'perps-tpsl-help-',
  CONFIRM_BUTTON: 'perps-tpsl-confirm',
} as const;

export const PerpsTradeButtonsSelectorsIDs = {
  LONG: 'perps-market-long-button',
  SHORT: 'perps-market-short-button',
  CLOSE: 'perps-position-close-button',
  MODIFY: 'perps-position-modify-button',
  EXITS: 'perps-position-exits-button',
  MARGIN: 'perps-position-margin-button',
  MODIFY_SHEET: 'perps-modify-sheet',
  MARGIN_SHEET: 'perps-margin-sheet',
  FLIP_SHEET: 'perps-flip-sheet',
  FLIP_CONFIRM: 'perps-flip-confirm',
  CROSS_MARGIN_SHEET: 'perps-cross-margin-sheet',
} as const;

export const PerpsClosePositionViewSelectorsIDs = {
  CONTAINER: 'perps-close-position',
  AMOUNT: 'perps-close-position-amount',
  SLIDER: 'perps-close-position-slider',
  SUMMARY: 'perps-close-position-summary',
  RECEIVE: 'perps-close-position-receive',
  LIMIT_PRICE: 'perps-close-position-limit-price',
  CONFIRM_BUTTON: 'perps-close-position-confirm',
} as const;

export const PerpsOrderDetailsViewSelectorsIDs = {
  CONTAINER: 'perps-order-details',
  CANCEL_BUTTON: 'perps-order-details-cancel',
  EDIT_BUTTON: 'perps-order-details-edit',
  EDIT_PRICE_SHEET: 'perps-order-edit-price',
  EDIT_SIZE_SHEET: 'perps-order-edit-size',
} as const;

export const PerpsPositionsViewSelectorsIDs = {
  CONTAINER: 'perps-positions',
  POSITIONS_SECTION: 'perps-positions-section',
  POSITION_ITEM: 'perps-position',
  CLOSE_ALL_BUTTON: 'perps-positions-close-all',
  CLOSE_ALL_SHEET: 'perps-close-all-sheet',
  CLOSE_ALL_CONFIRM: 'perps-close-all-confirm',
  CANCEL_ALL_SHEET: 'perps-cancel-all-sheet',
  CANCEL_ALL_CONFIRM: 'perps-cancel-all-confirm',
} as const;

export const PerpsTransactionsSelectorsIDs = {
  MARKET_TRADES: 'perps-market-trades',
  CONTAINER: 'perps-transactions',
  TAB: 'perps-transactions-tab-',
  ROW: 'perps-transaction-',
  ERROR: 'perps-transactions-error',
  DETAILS: 'perps-transaction-details',
  TRADE_AGAIN: 'perps-transaction-trade-again',
} as const;

export const PerpsAnnouncementSelectorsIDs = {
  SHEET: 'perps-gtm-modal',
  ENGAGE: 'perps-gtm-modal-engage',
  DECLINE: 'perps-gtm-modal-decline',
} as const;

export const PerpsHeroCardSelectorsIDs = {
  CONTAINER: 'perps-hero-card-view',
  CARD: 'perps-hero-card',
  SHARE: 'perps-hero-card-share',
  OPEN_BUTTON: 'perps-hero-card-open',
} as const;

export const PerpsOrderBookSelectorsIDs = {
  CONTAINER: 'perps-order-book',
  OPEN_BUTTON: 'perps-order-book-button',
  GROUPING_BUTTON: 'perps-order-book-grouping',
  GROUPING_SHEET: 'perps-order-book-grouping-sheet',
  GROUPING_OPTION: 'perps-order-book-grouping-',
  TABLE: 'perps-order-book-table',
  ROW: 'perps-order-book-row-',
  DEPTH_CHART: 'perps-order-book-depth-chart',
  SPREAD: 'perps-order-book-spread',
  MODIFY_BUTTON: 'perps-order-book-modify-button',
  CLOSE_BUTTON: 'perps-order-book-close-button',
} as const;
