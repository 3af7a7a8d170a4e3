/**
 * Holds the test ids of the balance card, the withdrawal sheet and the portfolio module in one
 * place, so that components and tests can share them. The constant assertions keep each id as a
 * literal type and make the objects read-only.
 */
export const PREDICT_BALANCE_TEST_IDS = {
  SKELETON: 'predict-balance-card-skeleton',
  CARD: 'predict-balance-card',
  ERROR: 'predict-balance-card-error',
  RETRY_BUTTON: 'predict-balance-retry-button',
  POSITIONS_BUTTON: 'predict-balance-positions-button',
  WITHDRAW_BUTTON: 'predict-balance-withdraw-button',
  WITHDRAW_UNAVAILABLE_SHEET: 'predict-withdraw-unavailable-sheet',
  WITHDRAW_UNAVAILABLE_TITLE: 'predict-withdraw-unavailable-title',
  WITHDRAW_UNAVAILABLE_DESCRIPTION: 'predict-withdraw-unavailable-description',
  WITHDRAW_UNAVAILABLE_CLOSE_BUTTON: 'predict-withdraw-unavailable-close-button',
  WITHDRAW_UNAVAILABLE_GOT_IT_BUTTON: 'predict-withdraw-unavailable-got-it-button',
} as const;

/**
 * MODULE is also the start of another id: the module's error state appends '-error' to it, so
 * changing it changes both.
 */
export const PREDICT_PORTFOLIO_TEST_IDS = {
  ACTION_ADD_FUNDS: 'predict-portfolio-action-add-funds',
  ACTION_POSITIONS: 'predict-portfolio-action-positions',
  ACTION_WITHDRAW: 'predict-portfolio-action-withdraw',
  ACTIONS: 'predict-portfolio-actions',
  ACTION_BADGE: 'predict-portfolio-action-badge',
  CLAIM_BUTTON: 'predict-portfolio-claim-button',
  MODULE: 'predict-portfolio-module',
  PRIMARY_SKELETON: 'predict-portfolio-primary-skeleton',
  PRIMARY_VALUE: 'predict-portfolio-primary-value',
  SECONDARY_LINE: 'predict-portfolio-secondary-line',
  SECONDARY_SKELETON: 'predict-portfolio-secondary-skeleton',
  SUMMARY: 'predict-portfolio-summary',
} as const;
