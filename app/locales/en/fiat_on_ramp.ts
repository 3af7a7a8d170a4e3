export const fiatOnRampTexts = {
  circuit_breaker_open: 'Buying and selling is not available for a moment. Please try again shortly.',
  payment_error: 'We could not load this. Please try again.',
} as const;
