export const fiatOnRampAggregatorTexts = {} as const;
