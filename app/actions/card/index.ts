import type { CardEntryPoint } from '@nembra/card-controller';

/** The id under which the issuer keeps an application. Whoever has it can read what its applicant has told. */
export const setOnboardingId = (onboardingId: string | null) =>
  ({ type: 'SET_CARD_ONBOARDING_ID', onboardingId }) as const;
export const setContactVerificationId = (contactVerificationId: string | null) =>
  ({ type: 'SET_CARD_CONTACT_VERIFICATION_ID', contactVerificationId }) as const;
/** Where the applicant lives, by the country's code. */
export const setOnboardingCountry = (country: string | null) =>
  ({ type: 'SET_CARD_ONBOARDING_COUNTRY', country }) as const;
/** The application begins anew. */
export const resetOnboardingState = () => ({ type: 'RESET_CARD_ONBOARDING' }) as const;
/** A link between card and money account goes on once its user has signed in. */
export const setPendingMoneyAccountCardLink = (entrypoint: CardEntryPoint | null) =>
  ({ type: 'SET_PENDING_MONEY_ACCOUNT_CARD_LINK', entrypoint }) as const;
/** The new virtual card has been shown on its arrival. */
export const markCardArrivalSeen = () => ({ type: 'MARK_CARD_ARRIVAL_SEEN' }) as const;
export const resetCardArrival = () => ({ type: 'RESET_CARD_ARRIVAL' }) as const;
export const resetCardState = () => ({ type: 'RESET_CARD_STATE' }) as const;
