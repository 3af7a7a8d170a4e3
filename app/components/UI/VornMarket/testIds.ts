export const VornMarketSelectorsIDs = {
  PRICE: 'vorn-price',
  CHART: 'vorn-price-chart',
  DAILY_PRICES: 'vorn-daily-prices',
  COMMUNITY: 'vorn-community',
  LEVEL: 'vorn-community-level',
  HISTORY: 'vorn-history',
} as const;
