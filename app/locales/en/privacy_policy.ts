export const privacyPolicyTexts = {
  notice: {
    title: 'What usage data can tell',
    description:
      'The data that you share with us can include the IDs of transactions that you make with Vornel. Anyone who looks up an ID finds the addresses and amounts of that transaction.',
    settings: 'Change what I share',
  },
} as const;
