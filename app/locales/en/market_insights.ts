export const marketInsightsTexts = {} as const;
