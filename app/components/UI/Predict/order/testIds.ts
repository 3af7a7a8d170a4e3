export const PREDICT_AMOUNT_DISPLAY_TEST_IDS = { CURSOR: 'cursor' } as const;

export const PredictBuyPreviewSelectorsIDs = {
  SHEET: 'predict-buy-preview',
  AMOUNT: 'predict-buy-preview-amount',
  AVAILABLE: 'predict-buy-preview-available',
  TO_WIN: 'predict-buy-preview-to-win',
  TO_LOSE: 'predict-buy-preview-to-lose',
  TOTAL: 'predict-buy-preview-total',
  POINTS: 'predict-buy-preview-points',
  FEES_BUTTON: 'predict-buy-preview-fees-button',
  PAY_WITH_ROW: 'predict-buy-preview-pay-with',
  ERROR: 'predict-buy-preview-error',
  BANNER: 'predict-buy-preview-banner',
  DONE_BUTTON: 'predict-buy-preview-done-button',
  PLACE_BET_BUTTON: 'predict-buy-preview-place-bet-button',
  CLOSE_BUTTON: 'predict-buy-preview-close-button',
  TERMS_LINK: 'predict-buy-preview-terms-link',
} as const;

export const PREDICT_SELL_PREVIEW_TEST_IDS = {
  VALUE_SKELETON: 'predict-sell-preview-value-skeleton',
  PRICE_SKELETON: 'predict-sell-preview-price-skeleton',
  PNL_SKELETON: 'predict-sell-preview-pnl-skeleton',
} as const;

export const PredictSellPreviewSelectorsIDs = {
  SHEET: 'predict-sell-preview',
  VALUE: 'predict-sell-preview-value',
  CASH_OUT_BUTTON: 'predict-sell-preview-cash-out-button',
} as const;

export const PREDICT_ORDER_WAIT_TEST_ID = 'predict-order-wait';
