export const perpsTexts = {
  today: 'Today',
  yesterday: 'Yesterday',
  deposit_minimum: {
    title: 'Too little for perps',
    message: 'Deposits to perps start at {{minimum}} USDC. Anything less would be lost.',
  },
} as const;
