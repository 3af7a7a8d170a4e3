/**
 * Names the events of predictions, from the feed and market details to the bet slip, trades and
 * positions. One key, `FIRST_PREDICTION_ON_US_ORDER`, lacks the `PREDICT_` prefix, so a search by
 * prefix misses it.
 */
export const predictEvents = {
  FIRST_PREDICTION_ON_US_ORDER: 'First Prediction On Us Order',
  PREDICT_ACTIVITY_VIEWED: 'Predict Activity Viewed',
  PREDICT_BETSLIP_DISMISSED: 'Predict Betslip Dismissed',
  PREDICT_FEED_FILTER_CHANGED: 'Predict Feed Filter Changed',
  PREDICT_FEED_VIEWED: 'Predict Feed Viewed',
  PREDICT_GEO_BLOCKED_TRIGGERED: 'Predict Geo Blocked Triggered',
  PREDICT_HOME_SECTION_INTERACTION: 'Predict Home Section Interaction',
  PREDICT_MARKET_DETAILS_OPENED: 'Predict Market Details Opened',
  PREDICT_POSITION_VIEWED: 'Predict Position Viewed',
  PREDICT_TRADE_TRANSACTION: 'Predict Trade Transaction',
} as const;
