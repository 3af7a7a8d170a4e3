import type { RootState } from '~/store/types';

export const selectCompletedOnboarding = (state: RootState) => state.onboarding.completedOnboarding;

/** Whether the home leads through the first steps: not in a wallet that was there before them, nor after the last. */
export const selectShouldShowWalletHomeOnboardingSteps = ({ onboarding }: RootState): boolean =>
  onboarding.completedOnboarding &&
  onboarding.walletHomeOnboardingStepsEligible &&
  onboarding.walletHomeOnboardingSteps.suppressedReason === null;
export const selectIsAtFirstOnboardingStep = (state: RootState): boolean =>
  selectShouldShowWalletHomeOnboardingSteps(state) && state.onboarding.walletHomeOnboardingSteps.stepIndex === 0;
