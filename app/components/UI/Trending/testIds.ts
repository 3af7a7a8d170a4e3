export const TrendingTokensBottomSheetTestIds = {
  PRICE_CHANGE: 'trending-token-price-change-bottom-sheet',
  NETWORK: 'trending-token-network-bottom-sheet',
  TIME: 'trending-token-time-bottom-sheet',
} as const;

/** Test id of an option in any of these sheets. */
export const getTrendingOptionTestId = (value: string): string => `trending-option-${value}`;
