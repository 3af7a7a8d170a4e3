import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { OnboardingState, WalletHomeOnboardingSteps } from './types';

export const WALLET_HOME_ONBOARDING_STEPS_INITIAL: WalletHomeOnboardingSteps = { suppressedReason: null, stepIndex: 0 };

const onboardingInitialState: OnboardingState = {
  completedOnboarding: false,
  events: [],
  walletHomeOnboardingSteps: WALLET_HOME_ONBOARDING_STEPS_INITIAL,
  walletHomeOnboardingStepsEligible: false,
};

export const onboardingReducer = createSliceReducer<
  OnboardingState,
  CreatedActions<typeof import('~/actions/onboarding')>
>(onboardingInitialState, {
  SET_COMPLETED_ONBOARDING: ({ completedOnboarding }) => ({ completedOnboarding }),
  CLEAR_ONBOARDING: () => ({
    ...onboardingInitialState,
    accountType: undefined,
    onboardingVersion: undefined,
    pendingSocialLoginMarketingConsentBackfill: undefined,
  }),
  SET_ACCOUNT_TYPE: ({ accountType, onboardingVersion }) => ({ accountType, onboardingVersion }),
  SAVE_ONBOARDING_EVENT: ({ event }, { events }) => ({ events: [...events, event] }),
  CLEAR_ONBOARDING_EVENTS: () => ({ events: [] }),
  CLEAR_SEEDLESS_ONBOARDING: () => ({
    accountType: undefined,
    pendingSocialLoginMarketingConsentBackfill: undefined,
  }),
  SET_PENDING_SOCIAL_LOGIN_MARKETING_CONSENT_BACKFILL: ({ authConnection }) => ({
    pendingSocialLoginMarketingConsentBackfill: authConnection,
  }),
  SET_WALLET_HOME_ONBOARDING_STEPS: ({ steps }) => ({ walletHomeOnboardingSteps: steps }),
  SET_WALLET_HOME_ONBOARDING_STEPS_ELIGIBLE: ({ isEligible }) => ({ walletHomeOnboardingStepsEligible: isEligible }),
});
