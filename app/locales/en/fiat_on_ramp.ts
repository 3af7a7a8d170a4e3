export const fiatOnRampTexts = {
  circuit_breaker_open: 'Buying and selling is not available for a moment. Please try again shortly.',
  max_purchase_limit: 'The most you can buy for is {{amount}}',
  min_purchase_limit: 'The least you can buy for is {{amount}}',
  payment_error: 'We could not load this. Please try again.',
} as const;
