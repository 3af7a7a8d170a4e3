import type { AnalyticsTrackingEvent } from '~/util/analytics/types';

export type WalletHomeOnboardingSteps = { suppressedReason: string | null; stepIndex: number };

export type OnboardingState = {
  completedOnboarding: boolean;
  /** How the new wallet is created or restored. */
  accountType?: string;
  onboardingVersion?: string;
  /** Events from before the user's choice about analytics. They are sent if the user agrees. */
  events: AnalyticsTrackingEvent[];
  /** The social login whose server has not received the user's marketing consent yet. */
  pendingSocialLoginMarketingConsentBackfill?: string | null;
  walletHomeOnboardingSteps: WalletHomeOnboardingSteps;
  walletHomeOnboardingStepsEligible: boolean;
};
