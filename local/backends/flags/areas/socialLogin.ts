export const socialLoginFlags = {
  telegramLoginEnabled: true,
};

export const socialLoginFlagScenarios = {
  /** After creating a wallet with a social login, the user is asked about their interests. */
  'interest-question': { tradeTO880AbtestOnboardingInterestQuestion: 'treatment' },
};
