export { MarketInsightsDisclaimerBottomSheet } from './MarketInsightsDisclaimerBottomSheet';
export { MarketInsightsEntryCard, MarketInsightsEntryCardSkeleton } from './MarketInsightsEntryCard';
export { MarketInsightsView } from './MarketInsightsView';
export { MarketInsightsPerpsSection, MarketInsightsTokenSection } from './sections';
export { useMarketInsights } from './useMarketInsights';
