export const trendingTexts = {
  perps_movers: 'Perps movers',
} as const;
