import type { RootState } from '~/store/types';

export const selectOnboardingId = (state: RootState) => state.card.onboardingId;
export const selectContactVerificationId = (state: RootState) => state.card.contactVerificationId;
export const selectOnboardingCountry = (state: RootState) => state.card.onboardingCountry;
export const selectPendingMoneyAccountCardLink = (state: RootState) => state.card.pendingMoneyAccountCardLink;
export const selectIsCardArrivalSeen = (state: RootState) => state.card.isArrivalSeen;
