import type { RootState } from '~/store/types';

export const selectCompletedOnboarding = (state: RootState) => state.onboarding.completedOnboarding;

/**
 * Whether the home screen shows the first steps. It does not for wallets from before this feature, nor after the last
 * step.
 */
export const selectShouldShowWalletHomeOnboardingSteps = ({ onboarding }: RootState): boolean =>
  onboarding.completedOnboarding &&
  onboarding.walletHomeOnboardingStepsEligible &&
  onboarding.walletHomeOnboardingSteps.suppressedReason === null;
export const selectIsAtFirstOnboardingStep = (state: RootState): boolean =>
  selectShouldShowWalletHomeOnboardingSteps(state) && state.onboarding.walletHomeOnboardingSteps.stepIndex === 0;
