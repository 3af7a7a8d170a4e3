export const MarketInsightsSelectorsIDs = {
  ENTRY_CARD: 'market-insights-entry-card',
  ENTRY_CARD_SKELETON: 'market-insights-entry-card-skeleton',
  VIEW: 'market-insights-view',
  VIEW_HEADER: 'market-insights-view-header',
  BUY_BUTTON: 'market-insights-buy-button',
  DISCLAIMER_BUTTON: 'market-insights-disclaimer-button',
  DISCLAIMER: 'market-insights-disclaimer',
  POST: (index: number) => `market-insights-post-${index}`,
} as const;
