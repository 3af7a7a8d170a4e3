export const EarnLendingSelectorsIDs = {
  DEPOSIT_VIEW: 'earn-lending-deposit-confirmation-view',
  WITHDRAW_VIEW: 'earn-lending-withdraw-confirmation-view',
  CONFIRM_BUTTON: 'earn-lending-confirm-button',
  FAILURE: 'earn-lending-failure',
  HEALTH_FACTOR: 'earn-lending-health-factor',
  HERO_AMOUNT: 'earn-lending-hero-amount',
} as const;

export const PROGRESS_STEPPER_TEST_IDS = {
  STEP_ICON: {
    COMPLETED: 'progress-stepper-step-icon-completed',
    LOADING: 'progress-stepper-step-icon-loading',
    PENDING: 'progress-stepper-step-icon-pending',
  },
} as const;
