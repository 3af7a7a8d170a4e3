export const socialLoginFlags = {
  telegramLoginEnabled: true,
};

export const socialLoginFlagScenarios = {
  /** Asks those who have made a wallet with a social login what interests them. */
  'interest-question': { tradeTO880AbtestOnboardingInterestQuestion: 'treatment' },
};
