export const trendingTexts = {} as const;
