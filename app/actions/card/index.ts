import type { CardEntryPoint } from '@nembra/card-controller';

/** Stores the issuer's id of an application. It gives access to the applicant's data, so keep it secret. */
export const setOnboardingId = (onboardingId: string | null) =>
  ({ type: 'SET_CARD_ONBOARDING_ID', onboardingId }) as const;
export const setContactVerificationId = (contactVerificationId: string | null) =>
  ({ type: 'SET_CARD_CONTACT_VERIFICATION_ID', contactVerificationId }) as const;
/** Stores the applicant's country code. */
export const setOnboardingCountry = (country: string | null) =>
  ({ type: 'SET_CARD_ONBOARDING_COUNTRY', country }) as const;
/** Starts the application again. */
export const resetOnboardingState = () => ({ type: 'RESET_CARD_ONBOARDING' }) as const;
/** Remembers to link card and money account after the next sign-in. */
export const setPendingMoneyAccountCardLink = (entrypoint: CardEntryPoint | null) =>
  ({ type: 'SET_PENDING_MONEY_ACCOUNT_CARD_LINK', entrypoint }) as const;
/** Records that the user has seen the new virtual card. */
export const markCardArrivalSeen = () => ({ type: 'MARK_CARD_ARRIVAL_SEEN' }) as const;
export const resetCardArrival = () => ({ type: 'RESET_CARD_ARRIVAL' }) as const;
export const resetCardState = () => ({ type: 'RESET_CARD_STATE' }) as const;
