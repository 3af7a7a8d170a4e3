export const privacyPolicyTexts = {
  notice: {
    title: 'What you share has changed',
    description:
      'You share usage data with us. From now on it can include the IDs of transactions that you make with Vornel. Anybody can look up an ID, and finds the addresses and amounts of the transaction there.',
    settings: 'Change what I share',
  },
} as const;
