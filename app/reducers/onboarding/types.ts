import type { AnalyticsTrackingEvent } from '~/util/analytics/types';

export type WalletHomeOnboardingSteps = { suppressedReason: string | null; stepIndex: number };

export type OnboardingState = {
  completedOnboarding: boolean;
  /** How the wallet in the making comes about. */
  accountType?: string;
  onboardingVersion?: string;
  /** What happened before the user chose about analytics, to be sent once they agree. */
  events: AnalyticsTrackingEvent[];
  /** The social login whose consent to marketing is still to be stored with the provider. */
  pendingSocialLoginMarketingConsentBackfill?: string | null;
  walletHomeOnboardingSteps: WalletHomeOnboardingSteps;
  walletHomeOnboardingStepsEligible: boolean;
};
