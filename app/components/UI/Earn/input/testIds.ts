/**
 * Holds the test IDs of the amount screens in one place, so that components and the tests that
 * look them up can share the same strings.
 */
export const EarnInputSelectorsIDs = {
  DEPOSIT_VIEW: 'earn-input-view',
  WITHDRAWAL_VIEW: 'earn-withdrawal-input-view',
  CURRENCY_SWITCH: 'earn-input-currency-switch',
  TOKEN_SELECTOR: 'earn-token-selector',
  REWARDS: 'earn-input-rewards',
  FAULT: 'earn-input-fault',
  NOTICE: 'earn-input-notice',
  LEFT: 'earn-input-left',
  GAS_IMPACT: 'gas-impact-modal',
  GAS_IMPACT_CONTINUE: 'gas-impact-continue',
} as const;

export const EARN_HEADER_SUBTITLE_TEST_IDS = { HEADER_SUBTITLE: 'earn-header-subtitle' } as const;
