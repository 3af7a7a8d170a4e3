import type { RootState } from '~/store/types';

export const selectExistingUser = (state: RootState) => state.user.existingUser;
export const selectStartupFailure = (state: RootState) => state.user.startupFailure;
export const selectAppTheme = (state: RootState) => state.user.appTheme;
/** The number of completed steps by stepper. */
export const selectOnboardingStepperProgress = (state: RootState) => state.user.onboardingSteppers;
export const selectIsMoneyOnboardingSeen = (state: RootState) => state.user.moneyOnboardingSeen;
