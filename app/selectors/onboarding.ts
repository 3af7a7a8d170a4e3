import type { RootState } from '~/store/types';

export const selectCompletedOnboarding = (state: RootState) => state.onboarding.completedOnboarding;
