/**
 * Holds the ids by which tests find elements of the social trading screens. Elements with a fixed
 * id are listed in constant objects, and repeated ones get theirs from functions that add an
 * option, value or item id to a prefix. The texts must be unique among the elements shown
 * together, and a test and its component should both take them from here.
 */
export const TopTradersViewSelectorsIDs = {
  LIST: 'top-traders-view-list',
  TYPE_SELECTOR: 'top-traders-view-type-selector',
  TIMEFRAME_SELECTOR: 'top-traders-view-timeframe-selector',
  SORT_SELECTOR: 'top-traders-view-sort-selector',
} as const;
/**
 * The three filters have the same keys and differ in the prefix only. SELECTOR is another text
 * than TYPE_SELECTOR above, so searching for one does not find the other.
 */
export const TypeFilterSelectorsIDs = {
  SELECTOR: 'type-filter-selector',
  SHEET: 'type-filter-sheet',
  BACKDROP: 'type-filter-backdrop',
} as const;
export const TimeframeFilterSelectorsIDs = {
  SELECTOR: 'timeframe-filter-selector',
  SHEET: 'timeframe-filter-sheet',
  BACKDROP: 'timeframe-filter-backdrop',
} as const;
export const SortFilterSelectorsIDs = {
  SELECTOR: 'sort-filter-selector',
  SHEET: 'sort-filter-sheet',
  BACKDROP: 'sort-filter-backdrop',
} as const;
/**
 * Names no filter, so the id is the same whichever option sheet is open.
 */
export const FilterOptionSheetSelectorsIDs = { CLOSE_BUTTON: 'filter-option-sheet-close-button' } as const;
/**
 * The option is added unchanged, so 'all' gives 'type-filter-option-all'. The filter's own prefix
 * keeps equal options of different filters apart.
 */
export const getTypeFilterOptionTestId = (option: string) => `type-filter-option-${option}`;
export const getTimeframeFilterOptionTestId = (option: string) => `timeframe-filter-option-${option}`;
export const getSortFilterOptionTestId = (option: string) => `sort-filter-option-${option}`;

/**
 * HEADER is also the beginning of HEADER_TITLE, so match the whole text and not just its start.
 */
export const SocialTradersTabsViewSelectorsIDs = {
  CONTAINER: 'social-traders-tabs-view-container',
  HEADER: 'social-traders-tabs-view-header',
  HEADER_TITLE: 'social-traders-tabs-view-header-title',
  TITLE: 'social-traders-tabs-view-title',
  TABS: 'social-traders-tabs-view-tabs',
  PAGER: 'social-traders-tabs-view-pager',
  LEADERBOARD_PAGE: 'social-traders-tabs-view-leaderboard-page',
  FEED_PAGE: 'social-traders-tabs-view-feed-page',
  NOTIFICATION_BUTTON: 'social-traders-tabs-view-notification-button',
  BACK_BUTTON: 'social-traders-tabs-view-back-button',
  NOTIFICATIONS_BANNER: 'social-traders-tabs-view-notifications-banner',
} as const;

/**
 * Separate ids for the two empty states and the two loading states let a test tell which one is
 * shown.
 */
export const FeedViewSelectorsIDs = {
  CONTAINER: 'feed-view-container',
  LIST: 'feed-view-list',
  EMPTY_STATE: 'feed-view-empty-state',
  TYPE_EMPTY_STATE: 'feed-view-type-empty-state',
  LOAD_MORE_BUTTON: 'feed-view-load-more-button',
  LOADING: 'feed-view-loading',
  FOOTER_LOADING: 'feed-view-footer-loading',
  ERROR_STATE: 'feed-view-error-state',
  RETRY_BUTTON: 'feed-view-retry-button',
  AUDIENCE_TOGGLE: 'feed-view-audience-toggle',
} as const;
/**
 * Built from the toggle's own id, so changing that constant changes the options too. The value
 * 'all' gives 'feed-view-audience-toggle-all'.
 */
export const getFeedAudienceOptionTestId = (value: string) => `${FeedViewSelectorsIDs.AUDIENCE_TOGGLE}-${value}`;
/**
 * The trader and new-position ids below begin with the same 'feed-item-', so a search by prefix
 * finds them as well as the rows.
 */
export const getFeedItemTestId = (id: string) => `feed-item-${id}`;
export const getFeedTraderTestId = (id: string) => `feed-item-trader-${id}`;
export const getFeedNewPositionTestId = (id: string) => `feed-item-new-position-${id}`;
/**
 * The button and the card take the same kind of id but have different prefixes, so both can be
 * found for one item.
 */
export const getFeedTradeButtonTestId = (id: string) => `feed-view-trade-button-${id}`;
export const getFeedTradeCardTestId = (id: string) => `feed-view-trade-card-${id}`;

/**
 * HEADER and PROFILE_HEADER are different elements with similar texts. The compact entries also
 * begin with the text of HEADER, so compare whole ids.
 */
export const TraderProfileViewSelectorsIDs = {
  CONTAINER: 'trader-profile-container',
  BACK_BUTTON: 'trader-profile-back-button',
  HEADER: 'trader-profile-header',
  HEADER_COMPACT_IDENTITY: 'trader-profile-header-compact-identity',
  PROFILE_HEADER: 'trader-profile-profile-header',
  TITLE_SECTION_WRAPPER: 'trader-profile-title-section-wrapper',
  COMPACT_STATS: 'trader-profile-compact-stats',
  HEADER_COMPACT_WIN_RATE: 'trader-profile-header-compact-win-rate',
  HEADER_COMPACT_PNL: 'trader-profile-header-compact-pnl',
  STATS_ROW: 'trader-profile-stats-row',
  FOLLOW_BUTTON: 'trader-profile-follow-button',
  MUTE_CHIP: 'trader-profile-mute-chip',
  TAB_OPEN: 'trader-profile-tab-open',
  TAB_CLOSED: 'trader-profile-tab-closed',
  SORT_BUTTON: 'trader-profile-sort-button',
  ERROR_BANNER: 'trader-profile-error-banner',
  TWITTER_LINK: 'trader-profile-twitter-link',
  REFRESH_CONTROL: 'trader-profile-refresh-control',
} as const;

/**
 * One entry is a function and the others are texts, so code that goes through all the values must
 * handle both.
 */
export const TradingSignalsSetupBottomSheetSelectorsIDs = {
  CONTAINER: 'trading-signals-setup-bottom-sheet-container',
  CLOSE_BUTTON: 'trading-signals-setup-bottom-sheet-close-button',
  PUSH_TOGGLE: 'trading-signals-setup-bottom-sheet-push-toggle',
  IN_APP_TOGGLE: 'trading-signals-setup-bottom-sheet-in-app-toggle',
  // The prefix leaves out 'bottom-sheet', unlike the other entries: 100 gives
  // 'trading-signals-setup-threshold-100'.
  THRESHOLD: (threshold: number) => `trading-signals-setup-threshold-${threshold}`,
} as const;

/**
 * The skeleton, fallback and refresh entries have no '-view-' in their texts, so a search for
 * 'trader-position-view-' misses them.
 */
export const TraderPositionViewSelectorsIDs = {
  CONTAINER: 'trader-position-view-container',
  BACK_BUTTON: 'trader-position-view-back-button',
  HEADER: 'trader-position-view-header',
  TRADER_NAME_LINK: 'trader-position-view-trader-name-link',
  HEADER_COMPACT_TRADER_LINK: 'trader-position-view-header-compact-trader-link',
  HEADER_COMPACT_TOKEN_SYMBOL: 'trader-position-view-header-compact-token-symbol',
  HEADER_COMPACT_TOKEN_CHANGE: 'trader-position-view-header-compact-token-change',
  HEADER_COMPACT_PERP_BADGES: 'trader-position-view-header-compact-perp-badges',
  COMPACT_TOKEN_STATS: 'trader-position-view-compact-token-stats',
  BUY_BUTTON: 'trader-position-view-buy-button',
  TRADE_BUTTON: 'trader-position-view-trade-button',
  COPY_TOKEN_ADDRESS_BUTTON: 'trader-position-view-copy-token-address-button',
  TOKEN_INFO_ROW: 'trader-position-view-token-info-row',
  SCROLL: 'trader-position-view-scroll',
  PINNED_CHART_OVERLAY: 'trader-position-view-pinned-chart-overlay',
  STICKY_DAY_HEADER: 'trader-position-view-sticky-day-header',
  SKELETON: 'trader-position-skeleton',
  FALLBACK: 'trader-position-fallback',
  FALLBACK_PRIMARY_ACTION: 'trader-position-fallback-primary-action',
  REFRESH_CONTROL: 'trader-position-refresh-control',
} as const;

/**
 * The step ids carry no step number, so a test has to tell the steps apart by their content.
 */
export const SocialLeaderboardOnboardingSelectorsIDs = {
  CONTAINER: 'social-leaderboard-onboarding-container',
  RIVE_ANIMATION: 'social-leaderboard-onboarding-rive-animation',
  STEP_TITLE: 'social-leaderboard-onboarding-step-title',
  STEP_DESCRIPTION: 'social-leaderboard-onboarding-step-description',
} as const;

export const SocialLeaderboardDeveloperOptionsSectionSelectorsIDs = {
  CONTAINER: 'social-leaderboard-developer-options-section',
  RESET_ONBOARDING_BUTTON: 'social-leaderboard-developer-options-reset-onboarding-button',
} as const;
