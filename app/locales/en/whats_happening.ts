export const whatsHappeningTexts = {
  title: "What's happening",
  written_by_ai: 'Written by AI',
  open_disclaimer: 'Written by AI. What that means',
  impact: { bullish: 'Bullish', bearish: 'Bearish', neutral: 'Neutral' },
  view_more: 'All news',
  sources: 'Sources',
  trade: 'Trade',
  trade_asset: 'Trade {{symbol}}',
  outdated: 'That piece of news is no longer there. Here is the latest.',
  empty: 'There is no news right now.',
  failed: "The news can't be loaded right now.",
  try_again: 'Try again',
} as const;
