/** Keys and values of the key-value storage. They are on people's phones: add, never change. */
export const StorageKeyNames = {
  TRUE: 'true',
  BIOMETRY_CHOICE_DISABLED: 'biometryChoiceDisabled',
  PASSCODE_DISABLED: 'passcodeDisabled',
  PREVIOUS_AUTH_TYPE_BEFORE_REMEMBER_ME: 'previousAuthTypeBeforeRememberMe',
  SEED_PHRASE_HINTS: 'seedPhraseHints',
  ANALYTICS_ID: 'analyticsId',
  LOCALE: 'locale',
  OPTIN_KEST_LYTICS_UI_SEEN: 'metricsOptInSeen',
  METRICS_OPT_IN: 'metricsOptIn',
  // Written by older versions alone.
  METRICS_OPT_IN_SOCIAL_LOGIN: 'metricsOptInSocialLogin',
  EXISTING_USER: 'existingUser',
  ONBOARDING_WIZARD: 'onboardingWizard',
  EXPLORED: 'explored',
  KESTLYTICS_DELETION_REGULATION_ID: 'dataDeletionRequestId',
  ANALYTICS_DATA_DELETION_DATE: 'dataDeletionRequestDate',
  TERMS_ACCEPTED_AT: 'termsAcceptedAt',
  SOCIAL_LEADERBOARD_ONBOARDING_SHOWN: 'socialLeaderboardOnboardingShown',
  LAST_CRASH: 'lastCrash',
  AGREED: 'agreed',
  DENIED: 'denied',
} as const;
