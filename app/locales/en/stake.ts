export const stakeTexts = {} as const;
