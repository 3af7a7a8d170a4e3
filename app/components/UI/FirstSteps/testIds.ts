/**
 * Test ids for the parts of the first-steps checklist, kept as literal types by the const
 * assertion.
 */
export const WalletHomeOnboardingStepsSelectors = {
  CONTAINER: 'wallet-home-onboarding-steps',
  PROGRESS_LABEL: 'wallet-home-onboarding-steps-progress',
  SKIP_BUTTON: 'wallet-home-onboarding-steps-skip',
  PRIMARY_BUTTON: 'wallet-home-onboarding-steps-primary',
  RECEIVE_BUTTON: 'wallet-home-onboarding-steps-receive',
} as const;
