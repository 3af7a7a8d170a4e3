export const depositTexts = {
  buildQuote: {
    limitExceeded: 'This is above your {{period}} limit. {{remaining}} are left.',
    unexpectedError: 'Something went wrong. Please try again.',
  },
} as const;
