import type { RootState } from '~/store/types';

export const selectExistingUser = (state: RootState) => state.user.existingUser;
export const selectStartupFailure = (state: RootState) => state.user.startupFailure;
export const selectAppTheme = (state: RootState) => state.user.appTheme;
/** The number of completed steps by stepper. */
export const selectOnboardingStepperProgress = (state: RootState) => state.user.onboardingSteppers;
/** Whether the user has seen the explanation of converting tokens to kUSD. */
export const selectKusdConversionEducationSeen = (state: RootState) => state.user.kusdConversionEducationSeen;
export const selectIsMoneyOnboardingSeen = (state: RootState) => state.user.moneyOnboardingSeen;
