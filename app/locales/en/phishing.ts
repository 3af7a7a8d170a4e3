export const phishingTexts = {
  title: 'This site steals',
  description:
    '{{host}} is on the list of known traps. It may look like a site that you trust, and empties the wallets of those who connect.',
  back_to_safety: 'Back to safety',
  continue_anyway: 'Open it anyway',
} as const;
