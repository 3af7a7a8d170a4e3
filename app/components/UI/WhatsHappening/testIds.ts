export const WhatsHappeningSelectorsIDs = {
  CAROUSEL: 'whats-happening-carousel',
  SECTION_TITLE: 'whats-happening-section-title',
  AI_GENERATED_LABEL: 'whats-happening-ai-disclaimer-button',
  ASSET_PRICE_SKELETON: 'whats-happening-asset-price-skeleton',
  CARD: (id: string) => `whats-happening-card-${id}`,
  ASSET: (symbol: string) => `whats-happening-asset-${symbol}`,
  TRADE: (symbol: string) => `whats-happening-trade-${symbol}`,
  DETAIL: 'whats-happening-detail',
  VIEW_MORE: 'whats-happening-view-more',
  OUTDATED: 'whats-happening-outdated',
} as const;
