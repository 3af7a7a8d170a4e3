import type { WalletHomeOnboardingSteps } from '~/reducers/onboarding/types';
import type { AnalyticsTrackingEvent } from '~/util/analytics/types';

export const SET_COMPLETED_ONBOARDING = 'SET_COMPLETED_ONBOARDING';
export const CLEAR_ONBOARDING = 'CLEAR_ONBOARDING';

export const setCompletedOnboarding = (completedOnboarding: boolean) =>
  ({ type: SET_COMPLETED_ONBOARDING, completedOnboarding }) as const;
/** Restarts onboarding, for example after the wallet was deleted. */
export const clearOnboarding = () => ({ type: CLEAR_ONBOARDING }) as const;
export const setAccountType = (account: { accountType: string; onboardingVersion?: string }) =>
  ({ type: 'SET_ACCOUNT_TYPE', ...account }) as const;
/** Keeps an event until the user has decided about analytics. */
export const saveOnboardingEvent = (event: AnalyticsTrackingEvent) =>
  ({ type: 'SAVE_ONBOARDING_EVENT', event }) as const;
export const clearOnboardingEvents = () => ({ type: 'CLEAR_ONBOARDING_EVENTS' }) as const;
/** Clears the data of an earlier onboarding with a social login. */
export const clearSeedlessOnboarding = () => ({ type: 'CLEAR_SEEDLESS_ONBOARDING' }) as const;
export const setPendingSocialLoginMarketingConsentBackfill = (authConnection: string | null) =>
  ({ type: 'SET_PENDING_SOCIAL_LOGIN_MARKETING_CONSENT_BACKFILL', authConnection }) as const;
export const setWalletHomeOnboardingSteps = (steps: WalletHomeOnboardingSteps) =>
  ({ type: 'SET_WALLET_HOME_ONBOARDING_STEPS', steps }) as const;
export const setWalletHomeOnboardingStepsEligible = (isEligible: boolean) =>
  ({ type: 'SET_WALLET_HOME_ONBOARDING_STEPS_ELIGIBLE', isEligible }) as const;
