export const predictEvents = {
  FIRST_PREDICTION_ON_US_ORDER: 'First Prediction On Us Order',
  PREDICT_BETSLIP_DISMISSED: 'Predict Betslip Dismissed',
  PREDICT_TRADE_TRANSACTION: 'Predict Trade Transaction',
} as const;
