/** Names of properties and their values, shared by all events of the feature. */
export const PredictEventProperties = {
  STATUS: 'status',
  TRANSACTION_TYPE: 'transaction_type',
  ENTRY_POINT: 'entry_point',
  FAILURE_REASON: 'failure_reason',
  MARKET_ID: 'market_id',
  MARKET_TITLE: 'market_title',
  MARKET_CATEGORY: 'market_category',
  DISMISSAL_METHOD: 'dismissal_method',
  HAD_ENTERED_AMOUNT: 'had_entered_amount',
  TIME_ON_SCREEN_MS: 'time_on_screen_ms',
  ACTIVE_AB_TESTS: 'active_ab_tests',
  TRADE_TYPE: 'trade_type',
  IMPLEMENTATION_TYPE: 'implementation_type',
} as const;

/**
 * Grouped by the property that a value belongs to. Values are sent exactly as written, since
 * toEventProperties converts names and not values. `PREDICT_FEED_TAB.HISTORY` is also compared
 * with the tab passed to trackPositionsTabViewed, so changing it changes which event that method
 * sends.
 */
export const PredictEventValues = {
  ENTRY_POINT: {
    BACKGROUND: 'background',
    CAROUSEL: 'carousel',
    DEEPLINK: 'deeplink',
    EXPLORE: 'explore',
    HOMEPAGE_BALANCE: 'homepage_balance',
    HOME_SECTION: 'home_section',
    PREDICT_FEED: 'predict_feed',
    PREDICT_MARKET_DETAILS: 'predict_market_details',
    REWARDS: 'rewards',
    TRENDING: 'trending',
  },
  ATTEMPTED_ACTION: { PREDICT: 'predict', CLAIM: 'claim', DEPOSIT: 'deposit', WITHDRAW: 'withdraw' },
  TRANSACTION_TYPE: {
    QX_PREDICT_DEPOSIT: 'qx_predict_deposit',
    QX_PREDICT_WITHDRAW: 'qx_predict_withdraw',
    QX_PREDICT_CLAIM: 'qx_predict_claim',
    QX_PREDICT_WALLET_CREATION: 'qx_predict_wallet_creation',
  },
  PAYMENT_METHOD: { PREDICT_BALANCE: 'predict_balance', PAY_WITH_ANY_TOKEN: 'pay_with_any_token' },
  FAILURE_STAGE: { ORDER: 'order' },
  FAILURE_CATEGORY: { USER_REJECTED: 'user_rejected' },
  CLAIM_FAILURE_REASON: { PENDING_RESOLUTION: 'pending_resolution' },
  ACTION_TYPE: { VIEWED: 'viewed', SEE_ALL: 'see_all' },
  ACTIVITY_TYPE: { ACTIVITY_LIST: 'activity_list' },
  PREDICT_SCREEN: { PREDICT_POSITIONS_SCREEN: 'predict_positions_screen' },
  PREDICT_FEED_TAB: { HISTORY: 'history' },
  PREDICT_COMPONENT: { PREDICT_PORTFOLIO_MODULE: 'predict_portfolio_module' },
  SECTION_ID: { LIVE_NOW: 'live_now' },
  TRADE_TYPE: { PREDICT: 'predict' },
  IMPLEMENTATION_TYPE: { NATIVE: 'native' },
} as const;

/**
 * A cancelled attempt has a value of its own and is not counted under 'failed'.
 */
export const PredictTradeStatus = {
  ATTEMPT_STARTED: 'attempt_started',
  SUCCEEDED: 'succeeded',
  FAILED: 'failed',
  CANCELLED: 'cancelled',
  PAYMENT_FAILURE_PROMPTED: 'payment_failure_prompted',
} as const;
/**
 * Derived from the object, so an entry added there joins the union without a change here. Sharing
 * the name lets one import serve as both value and type.
 */
export type PredictTradeStatus = (typeof PredictTradeStatus)[keyof typeof PredictTradeStatus];

/**
 * BetslipDismissal accepts these two values, which reach the report as dismissal_method.
 */
export const PredictDismissalMethod = { BACK_BUTTON: 'back_button', SWIPE: 'swipe' } as const;
/**
 * The union 'back_button' | 'swipe'. A variable typed as string does not fit it, even if it holds
 * one of the two.
 */
export type PredictDismissalMethod = (typeof PredictDismissalMethod)[keyof typeof PredictDismissalMethod];

/** How many reported attempts are remembered, so that none is reported twice. */
export const MAX_TRACKED_PREDICT_BUY_TERMINALS = 100;
