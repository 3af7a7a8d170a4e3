export const marketInsightsTexts = {
  title: 'Market insights',
  of_asset: 'What moves {{symbol}}',
  written: 'Written by AI, {{age}}',
  open: 'Market insights, written by AI. {{headline}}',
  trends: 'What stands out',
  posts: 'What it draws on',
  none: 'Nobody has written about this market yet.',
  failed: "The insights can't be loaded right now.",
  try_again: 'Try again',
  disclaimer: {
    title: 'Written by AI',
    text: 'A machine has written this from public posts and market data. It can be wrong or out of date, and it does not know you. It is no advice to buy or sell.',
    close: 'I understand',
    open: 'What "written by AI" means',
  },
} as const;
