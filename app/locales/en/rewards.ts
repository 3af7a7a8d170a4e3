export const rewardsTexts = {} as const;
